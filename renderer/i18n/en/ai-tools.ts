import type { aiTools as chinese } from '../zh/ai-tools'

export const aiTools: Record<keyof typeof chinese, string> = {
  'aiImage.confirm.project': 'Save to project',
  'aiImage.confirm.start': 'Generate',
  'aiImage.upload.slot': 'Product image',
  'aiImage.upload.hint':
    'Click, drop or paste (Ctrl+V) images: jpeg / jpg / png / bmp / webp. Images above 10MB are compressed.',
  'aiImage.upload.add': 'Add image',
  'aiImage.err.notReady': 'AI product images are not available yet',

  'aiEditor.importScript': 'Import script',
  'aiEditor.rewrite': 'Rewrite',
  'aiEditor.resend': 'Send again',
  'aiEditor.callFailed': 'AI assistant call failed',
  'aiEditor.timeout': 'AI assistant timeout (make sure it is opened through the test client)',
  'aiEditor.fillScriptTip': 'First write lines in the shot table and tick the shots to rewrite (click ▼ to choose)',
  'aiEditor.rewriteFailed': 'Rewrite failed: {message}',
  'aiEditor.thinking': 'Thinking…',
  'aiEditor.newChat': 'New chat',
  'aiEditor.composerHint': 'Write a message. Shift+Enter for a new line, @ or / for skills',
  'aiEditor.charCount': '{count} characters',
  'aiEditor.send': 'Send',
  'aiEditor.partialRewrite': 'Some shots got no rewrite (shot {shots}). They were skipped and keep their text.',
  'aiEditor.linePlaceholder': '1. Enter or add a line',
  'aiEditor.scenePlaceholder': 'Describe the picture, for example “take the product out of its box”',
  'aiEditor.currentPane': 'Current pane: {pane} · {rows} shots',
  'aiEditor.paneTable': 'Shot table',
  'aiEditor.paneVoice': 'Voice-over script',
  'aiEditor.importTitle': 'Import lines',
  'aiEditor.keepBoth': 'Keep both',
  'aiEditor.overwrite': 'Overwrite',
  'aiEditor.importBody': 'This column already has text. Choose how to import.',
}
