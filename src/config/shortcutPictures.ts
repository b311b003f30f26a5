/** What the pictures of shortcuts on a phone's home screen show. The order gives the number of the picture's file. */
export const shortcutPictures = [
  '办公室',
  '餐厅',
  '除湿',
  '工厂',
  '公共区域',
  '活动室',
  '节能',
  '酒店',
  '咖啡厅',
  '开关机',
  '商店',
  '卫生间',
  '制冷',
  '制热',
  '住宅',
] as const
