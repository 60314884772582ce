import { CustomizedListTile, TitleArrangementType } from "@/common/component/customized_list_tile";
import { grey } from "@/common/constant/colors";
import { Alog } from "@/packages/zr_alog/alog";
import { Image } from "@/toolkit/image";

interface MenuRowProps {
  title: string;
  count?: number | undefined;
  subtitle?: string;
  icon: string;
  open: () => unknown;
}

/** A way from the own tab to another page. */
export function MenuRow(props: MenuRowProps) {
  const { title, count, subtitle = count ? "查看全部" : undefined, icon, open } = props;
  return (
    <CustomizedListTile
      height={56}
      title={count ? `${title} ${count}` : title}
      titleStyle={{ size: 16, weight: 600 }}
      subtitle={subtitle}
      subTitleStyle={{ size: 12, color: grey }}
      titleArrangementType={TitleArrangementType.leftAndRight}
      imageView={<Image name={`images/ic_mine_${icon}.png`} width={20} height={20} />}
      showAccessoryArrow
      onTap={() => {
        void Alog.info("MyTabPage", `点击 ${title}`);
        void open();
      }}
    />
  );
}
