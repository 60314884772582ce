/*
 * Fills a sheet with one titled grid of three columns for each main category. The names are read
 * from the manager when the component renders; nothing here loads them or listens for changes.
 * Both ways out go through the route: a tile closes it with its name, the button of the header
 * closes it with no value, which keeps a choice apart from a mere dismissal.
 */
import { AllMissionManager } from "@/chat/manager/all_mission_manager";
import { CustomizedCollectionWidget } from "@/common/component/customized_collection_widget";
import { CommonModalSheetHeader } from "@/common/component/qz_bottom_sheet";
import { TopDraggableScrollView } from "@/common/component/top_draggable_scroll_view";
import { dark, grey, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box, Column } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

/** The categories at a glance. Its sheet is closed with the one that was tapped. */
export function AllMissionDialog() {
  // Without a route neither kind of tap does anything. The bottom inset of the screen becomes an
  // empty box at the end of the scrolled content, so that the last tiles can be moved clear of it.
  const { route, screen } = useViewContext();
  // Spreading gives pairs of a main category and its names, in the order of the map. An empty map
  // leaves nothing but the header.
  const entries = [...AllMissionManager.instance.mainCategoryMap];
  return (
    <Column height="100%" cross="stretch" color={0xfff7f7f7}>
      <CommonModalSheetHeader
        title="全部场景"
        backgroundColor={0xfff7f7f7}
        onClose={() => route?.close()}
      />
      <TopDraggableScrollView>
        <ScrollView flex={1} height="100%">
          {entries.map(([main, names]) => (
            <Box key={main} padding={{ horizontal: 24, bottom: 24 }}>
              <Text size={14} weight={QZFonts.medium} color={grey}>
                {main}
              </Text>
              <Box height={12} />
              <CustomizedCollectionWidget
                itemCount={names.length}
                crossAxisCount={3}
                mainAxisSpacing={12}
                crossAxisSpacing={12}
                itemBuilder={(index) => (
                  <Tap
                    radius={4}
                    color={white}
                    shadow={{ color: 0x80ededed, y: 4, blur: 12 }}
                    onTap={() => route?.close(names[index])}
                  >
                    <Box height={38} padding={{ horizontal: 4 }} align="center">
                      <Text size={16} color={dark} maxLines={1}>
                        {names[index]}
                      </Text>
                    </Box>
                  </Tap>
                )}
              />
            </Box>
          ))}
          <Box height={screen.padding.bottom} />
        </ScrollView>
      </TopDraggableScrollView>
    </Column>
  );
}
