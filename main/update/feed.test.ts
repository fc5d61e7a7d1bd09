import { expect, test } from 'vitest'
import { pickFile, resolveArtifactUrl } from './artifacts'
import { parseFeed } from './feed'
import { isNewerVersion } from './version-order'

test('a feed as builds write it', () => {
  const text = `# made by the build
version: '1.0.36' \r
files:
  - url: "mac.zip"
    sha512: abc== # of the archive
    size: 1,234
    blockMapSize: 7

  - sha512: def
    url: mac.dmg
    size: 0
path: mac.zip
releaseDate: '2026-01-01'
`
  const feed = parseFeed(text)
  expect(feed).toEqual({
    version: '1.0.36',
    path: 'mac.zip',
    files: [
      { url: 'mac.zip', sha512: 'abc==', size: 1234 },
      { url: 'mac.dmg', sha512: 'def', size: undefined },
    ],
  })
  expect(feed && pickFile(feed, 'dmg')?.url).toBe('mac.dmg')
})

test.each([
  [
    'top-level keys alone',
    'version: 2 # new\npath: a.zip\nsha512: x\nsize: 12 # 3',
    [{ url: 'a.zip', sha512: 'x', size: 123 }],
  ],
  ['a comment behind "files:"', 'version: 2\nfiles: # all\n  - url: a.zip', []],
  ['a dash at the very start', 'version: 2\nfiles:\n-url: a.zip\n  - url: b.zip', []],
  [
    'a list that goes on',
    'version: 2\nfiles:\n- url: a.zip\npath: c\nfiles:\n  -url: b.zip',
    [{ url: 'a.zip' }, { url: 'b.zip' }],
  ],
])('%s', (_name, text, files) => {
  expect(parseFeed(text)?.files).toEqual(files)
})

test.each(['', 'files:\n  - url: a.zip', 'version: ""', 'version: ../2'])('%j is no feed', (text) => {
  expect(parseFeed(text)).toBeUndefined()
})

test.each([
  ['mac.zip', 'https://host/feed/1.0.36/mac.zip'],
  [' ./mac.zip', 'https://host/feed/1.0.36/mac.zip'],
  ['1.0.36/mac.zip', 'https://host/feed/1.0.36/mac.zip'],
  ['builds/mac.zip', 'https://host/feed/builds/mac.zip'],
  ['../mac.zip', 'https://host/mac.zip'],
  ['HTTPS://other/mac.zip?x=1', 'HTTPS://other/mac.zip?x=1'],
])('%s lies at %s', (reference, address) => {
  expect(resolveArtifactUrl('https://host/feed//', '1.0.36', reference)).toBe(address)
})

test.each([
  ['1.0.36', '1.0.35', true, false],
  ['1.0.10', '1.0.9', true, false],
  ['1.0', '1.0.0', false, false],
  ['2.0.0-beta.1', '2.0.0', false, false],
  ['2.0.0+7', '1.9.9', true, false],
  ['V2.0', '1.5', false, true],
  ['', '0', false, false],
])('%s against %s', (one, other, isNewer, isOlder) => {
  expect([isNewerVersion(one, other), isNewerVersion(other, one)]).toEqual([isNewer, isOlder])
})
