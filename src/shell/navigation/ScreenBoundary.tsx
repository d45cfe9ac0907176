import {Component, type ErrorInfo, type ReactNode, useEffect} from 'react'
import {error as logError} from '#/core/logger/logger'
import {MissingScreen} from './MissingScreen'

const NEXT_TRY_MS = 30_000

/** A screen that cannot be drawn takes only itself away: the player, the tabs and the other screens live on. */
export class ScreenBoundary extends Component<{children: ReactNode}, {hasFailed: boolean}> {
  override state = {hasFailed: false}

  static getDerivedStateFromError = () => ({hasFailed: true})

  override componentDidCatch(failure: Error, about: ErrorInfo) {
    logError(String(failure), about)
  }

  tryAgain = () => this.setState({hasFailed: false})

  override render() {
    return this.state.hasFailed ? <Failed onRetry={this.tryAgain} /> : this.props.children
  }
}

/** What was wrong may be gone by the next try, such as an answer of the server. */
function Failed({onRetry}: {onRetry: () => void}) {
  useEffect(() => {
    const timer = setTimeout(onRetry, NEXT_TRY_MS)
    return () => clearTimeout(timer)
  }, [onRetry])
  return <MissingScreen hasFailed onRetry={onRetry} />
}
