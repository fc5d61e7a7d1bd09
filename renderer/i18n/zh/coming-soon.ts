export const comingSoon = {
  'comingSoon.aiEditor': '逐句修改样本脚本，让 AI 助手帮你改写',
  'comingSoon.easyMix': '选好镜头、配音和音乐，一次做出一批成片',
  'comingSoon.proMix': '逐个打磨分镜脚本，再进入时间线剪辑',
  'comingSoon.mixEdit': '在时间线上编排画面、口播、字幕和音乐',
  'comingSoon.mixPreview': '比较生成的每个组合，选中后批量导出',
  'comingSoon.create': '从链接或本地视频开始创作，作品也会出现在这里',
  'comingSoon.batchMix': '用一个项目的素材，混剪出许多条不同的成片',
  'comingSoon.image': '上传商品图，生成首图、套图和详情页',
  'comingSoon.cloudDrive': '团队的素材、项目和成片都会存放在这里',
  'comingSoon.voice': '上传一段录音，克隆出自己的配音',
} as const
