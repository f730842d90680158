import { Component, type ErrorInfo, type ReactNode } from 'react'
import { forgetUnshown, reloadShown } from '@/core/query/query-client'
import { EmptyState } from './states'

type Props = { name?: string; onRetry?: () => void; children?: ReactNode }

/** A part of a page that fails while it is drawn leaves the rest of the page usable. */
export class PanelErrorBoundary extends Component<Props> {
  state = { hasError: false, message: '' }

  static getDerivedStateFromError(thrown: unknown) {
    const message = thrown instanceof Error ? thrown.message : String(thrown ?? '') || '未知错误'
    return { hasError: true, message }
  }

  componentDidCatch(thrown: unknown, { componentStack }: ErrorInfo) {
    console.error(
      '[PanelErrorBoundary]',
      this.props.name ?? 'unknown',
      new Date().toISOString(),
      thrown instanceof Error ? thrown.message : thrown,
      componentStack ?? '',
    )
  }

  private reset = () => {
    forgetUnshown()
    // What the page around it holds may be at fault: then the next press succeeds.
    void reloadShown()
    this.setState({ hasError: false, message: '' })
    this.props.onRetry?.()
  }

  render() {
    if (!this.state.hasError) return this.props.children
    return (
      <EmptyState
        failed
        title="加载失败，请稍后重试"
        description={this.state.message}
        actions={[{ label: '重新加载', onPress: this.reset }]}
      />
    )
  }
}
