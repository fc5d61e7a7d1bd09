// An installed bundle, and what macOS does with one, played by programs of this system.
import { execFileSync, spawn } from 'node:child_process'
import { chmodSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { launchProgram } from '../../../platform/system/run-program'
import { fakeProgram } from '../../../platform/testing/fake-program'
import type { Machine } from '../machine'
import { runFile } from '../run-file'

export interface BundleFacts {
  version: string
  id?: string
  /** Ends before it has shown anything. */
  isBroken?: boolean
}

/** `shell` runs the swap script in the place of the old bash of macOS. */
export function openMacMachine(feedUrl: string, shell = '/bin/bash') {
  // The updater leaves bundles in the usual temporary folders alone.
  const home = mkdtempSync('/var/tmp/quorix mac ')
  const applications = path.join(home, 'My Applications')
  const app = path.join(applications, 'Nimbrel 1.app')
  const starts = path.join(home, 'starts')
  const outcome = path.join(home, 'last-install')
  const bundle = (place: string, { version, id = 'com.nimbrel', isBroken = false }: BundleFacts) => {
    const program = path.join(place, 'Contents/MacOS/Nimbrel')
    mkdirSync(path.dirname(program), { recursive: true })
    writeFileSync(
      path.join(place, 'Contents/Info.plist'),
      `CFBundleIdentifier=${id}\nCFBundleShortVersionString=${version}\n`,
    )
    // Like the real one, it takes away what says that a new version is starting, and lives on.
    const life = isBroken ? 'exit 1' : `grep -q starting '${outcome}' && rm '${outcome}'; sleep 1`
    writeFileSync(
      program,
      `#!/bin/sh\necho ${version} >> '${starts}'\n[ "$1" = --stay ] && exec sleep 600\n${life}\necho ended >> '${starts}'\n`,
    )
    chmodSync(program, 0o755)
  }
  writeFileSync(starts, '')
  bundle(app, { version: '0.1.0' })
  const executable = path.join(app, 'Contents/MacOS/Nimbrel')
  const running = spawn(executable, ['--stay'], { stdio: 'ignore' })
  const systemPrograms = [
    fakeProgram('open', 'for app; do :; done\n"$app/Contents/MacOS/Nimbrel" & wait $!'),
    fakeProgram('xattr'),
  ]

  const machine: Machine = {
    platform: 'darwin',
    env: {},
    home,
    executable,
    feedUrl,
    pause: async () => undefined,
    run(command, args, limit) {
      const [, key = '', , file = ''] = args
      const [, , zip = '', folder = ''] = args
      if (command === '/usr/bin/ditto') return runFile('tar', ['-xf', zip, '-C', folder], limit)
      if (command === '/usr/bin/plutil') return runFile('sed', ['-n', `s/^${key}=//p`, file], limit)
      return runFile('true', [], limit)
    },
    launch(_bash, [script = '', _ownPid, ...args]) {
      if (opened.isImpatient) writeFileSync(script, readFileSync(script, 'utf8').replace('probes=900', 'probes=10'))
      return launchProgram(shell, [script, String(running.pid), ...args])
    },
  }

  const opened = {
    machine,
    /** The swap waits two seconds for the application to end, in place of minutes. */
    isImpatient: false,
    home,
    app,
    applications,
    running,
    /** The next version as the feed offers it; a tar, since not every system has zip. */
    pack(facts: BundleFacts): Buffer {
      const folder = mkdtempSync(path.join(home, 'pack-'))
      bundle(path.join(folder, 'Nimbrel.app'), facts)
      execFileSync('tar', ['-cf', 'mac.zip', 'Nimbrel.app'], { cwd: folder })
      return readFileSync(path.join(folder, 'mac.zip'))
    },
    installedVersion: () => /VersionString=(.*)/.exec(readFileSync(path.join(app, 'Contents/Info.plist'), 'utf8'))?.[1],
    /** Every version that was started, in order, and "ended" for one that has lived its life. */
    starts: () => readFileSync(starts, 'utf8').split('\n').filter(Boolean),
    /** What the swaps had to say; beside what is expected it tells why something else came. */
    swapLogs() {
      const cache = path.join(home, 'Library/Caches/Quorix-mac-updater')
      const logs = readdirSync(cache).filter((name) => name.endsWith('.log'))
      return logs.map((name) => readFileSync(path.join(cache, name), 'utf8')).join('\n')
    },
    remove() {
      running.kill()
      for (const program of systemPrograms) program.remove()
      rmSync(home, { recursive: true, force: true, maxRetries: 10 })
    },
  }
  return opened
}

export type MacMachine = ReturnType<typeof openMacMachine>
