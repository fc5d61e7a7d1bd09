/**
 * Settings for programs of Linux that meet Chinese names and texts: they take none where the user's language is missing or
 * not installed.
 */
export function inUtf8({ LANGUAGE, LC_ALL, LC_MESSAGES, LANG } = process.env) {
  return { LANGUAGE: LANGUAGE || LC_ALL || LC_MESSAGES || LANG || '', LC_ALL: 'C.UTF-8' }
}
