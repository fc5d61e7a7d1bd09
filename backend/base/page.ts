/** An answer without the service's envelope, for callers that speak another protocol. */
export class BareJson {
  constructor(readonly data: unknown) {}
}

/** What a browser is shown, where a call answers no data. */
export class HtmlPage {
  readonly html: string
  constructor(title: string, body: string) {
    this.html = `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<title>${escapeHtml(title)}</title>
<style>
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; font: 16px/1.6 system-ui, sans-serif; color: #1d2129; background: #f5f7fa }
  main { display: grid; gap: 16px; justify-items: center; padding: 32px; text-align: center }
  a, button { padding: 10px 28px; border: 0; border-radius: 8px; font: inherit; color: #fff; background: #07c160; text-decoration: none; cursor: pointer }
  input { padding: 9px 12px; border: 1px solid #c9cdd4; border-radius: 8px; font: inherit }
</style>
<main>${body}</main>
</html>`
  }
}

export const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (char) => `&#${char.charCodeAt(0)};`)
