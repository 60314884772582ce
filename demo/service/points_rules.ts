/**
 * Builds one SVG string when the module loads, turning each pair of label and value into a row
 * beneath the title.
 */
const rules = [
  ["闪聊时读对一句", "+5 分"],
  ["不看字幕读对一句", "+10 分"],
  ["当天闪聊 1 次 / 3 次", "+5 / +20 分"],
  ["1 积分可兑换", "¥0.02 奖学金"],
];

const row = ([text, value]: string[], index: number) => {
  // Rows are 52 apart and 44 high. The fourth has y 242 and its box ends at 256, inside the view
  // box of 280.
  const y = 86 + index * 52;
  return `<rect x="20" y="${y - 30}" width="335" height="44" rx="8" fill="#fffbe0"/>
<text x="36" y="${y - 2}" fill="#202020">${text}</text>
<text x="339" y="${y - 2}" fill="#ff8a00" text-anchor="end" font-weight="600">${value}</text>`;
};

/** How points are earned, as the points page shows it. */
export const pointsRules = `<svg xmlns="http://www.w3.org/2000/svg" width="1125" height="840" viewBox="0 0 375 280" font-family="PingFang SC, Noto Sans CJK SC, Microsoft YaHei, sans-serif" font-size="15">
<text x="20" y="34" font-size="17" font-weight="600" fill="#202020">积分规则</text>
${rules.map(row).join("\n")}
</svg>`;
