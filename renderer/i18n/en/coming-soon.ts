export const comingSoon = {
  'comingSoon.aiEditor': 'Edit the sample script line by line and let the AI assistant rewrite it',
  'comingSoon.mixPreview': 'Compare the generated variants and export the ones you choose',
  'comingSoon.voice': 'Upload a recording and clone your own voice',
}
