// A picture shows states that only a pointer or a key brings about. Every rule for such a state is repeated for a class.
const STATES: readonly [RegExp, string][] = [
  [/(?::enabled)?:hover/g, '.is-hover'],
  [/(?::enabled)?:active/g, '.is-down'],
  [/:focus(?:-visible|-within)?(?![\w-])/g, '.is-focus'],
]

function stateRules(rules: CSSRuleList): string[] {
  return [...rules].flatMap((rule) => {
    if (!(rule instanceof CSSStyleRule)) return rule instanceof CSSLayerBlockRule ? stateRules(rule.cssRules) : []
    const selector = STATES.reduce((text, [state, name]) => text.replace(state, name), rule.selectorText)
    return selector === rule.selectorText ? [] : [`${selector} { ${rule.style.cssText} }`]
  })
}

export function addForcedStates(): void {
  const style = document.createElement('style')
  style.textContent = `@layer kit { ${[...document.styleSheets].flatMap((sheet) => stateRules(sheet.cssRules)).join('\n')} }`
  document.head.append(style)
}
