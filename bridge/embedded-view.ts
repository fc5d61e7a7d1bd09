/** What pages may do with the `<embedded-view>` that the platform defines. */
export type { EmbeddedViewElement, EmbeddedViewEvents } from '../platform/page-bridge'
