export const comingSoon = {
  'comingSoon.aiEditor': '逐句修改样本脚本，让 AI 助手帮你改写',
  'comingSoon.mixPreview': '比较生成的每个组合，选中后批量导出',
  'comingSoon.voice': '上传一段录音，克隆出自己的配音',
} as const
