import { Component, type ReactNode } from 'react'
import { ErrorState } from '../ui/kit/states'

/** A page that breaks must not take the others, and their unsaved work, with it. */
export class PageBoundary extends Component<{ children: ReactNode }, { broken: boolean }> {
  override state = { broken: false }

  static getDerivedStateFromError() {
    return { broken: true }
  }

  override componentDidCatch(failure: unknown) {
    // Reaches the log by the same road as every other page error.
    window.reportError(failure)
  }

  override render() {
    if (!this.state.broken) return this.props.children
    return <ErrorState className="page-message" onRetry={() => this.setState({ broken: false })} />
  }
}
