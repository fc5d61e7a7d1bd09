import { objects } from '../../bridge/objects'
import { listen } from './channels'

/** What the system shows and what files are called by themselves. All else is said in Chinese, and turned by the page. */
const ENGLISH: Readonly<Record<string, string>> = {
  确认退出: 'Quit',
  '确定要退出Nimbrel吗？': 'Quit Nimbrel?',
  '正在进行的导出 / 合成任务会被中断，已保存的项目不受影响。': 'Exports under way will stop. Saved projects are safe.',
  退出: 'Quit',
  取消: 'Cancel',
  没有响应: 'Not responding',
  'Nimbrel没有响应，要关闭它吗？': 'Nimbrel is not responding. Close it?',
  '最近几秒的修改可能还没有保存。': 'Changes of the last few seconds may not be saved.',
  关闭: 'Close',
  继续等待: 'Wait',
  全部: 'All files',
  视频: 'Videos',
  视频文件: 'Videos',
  'MP4 视频': 'MP4 video',
  音视频: 'Audio and video',
  视频或音频: 'Audio and video',
  媒体文件: 'Media files',
  图片: 'Pictures',
  选择图片: 'Choose pictures',
  选择视频: 'Choose videos',
  选择本地视频: 'Choose a video',
  选择参考视频: 'Choose a reference video',
  选择要上传的视频: 'Choose videos to upload',
  选择要上传的文件: 'Choose files to upload',
  选择要上传的文件夹: 'Choose a folder to upload',
  选择视频或音频文件: 'Choose a video or audio file',
  选择音频或视频文件: 'Choose audio or video files',
  选择参考音频或视频: 'Choose a sample of the voice',
  选择人声音色: 'Choose a voice',
  '选择 BGM': 'Choose BGM',
  '选择要提取音频的视频/音频': 'Choose files to extract audio from',
  选择要提取音频的文件夹: 'Choose a folder to extract audio from',
  选择保存路径: 'Choose where to save',
  选择批量导出目录: 'Choose a folder for the videos',
  选择成片保存目录: 'Choose a folder for the videos',
  选择素材保存目录: 'Choose a folder for the pictures',
  选择参考素材保存目录: 'Choose a folder for the pictures',
  导出高清混剪成片: 'Export video',
  保存混剪成片: 'Save video',
  保存复刻成片: 'Save video',
  保存文件: 'Save file',
  保存图片: 'Save picture',
  保存试听音频: 'Save preview',
  混剪成片: 'Mix videos',
  '复刻成片.mp4': 'viral-replicate.mp4',
  '试听音频.mp3': 'voice-preview.mp3',
}

let isEnglish = false

export function registerLanguageIpc(): void {
  listen(objects.api.setLanguage, (_page, language) => {
    isEnglish = language === 'en-US'
  })
}

/** In the language of the window; what is no text of the program, such as a path, stays as it is. */
export const inWindowLanguage = (chinese: string): string => (isEnglish && ENGLISH[chinese]) || chinese
