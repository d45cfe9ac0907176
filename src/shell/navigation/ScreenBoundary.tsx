import {Component, type ErrorInfo, type ReactNode, useEffect} from 'react'
import {error as logError} from '#/core/logger/logger'
import {MissingScreen} from './MissingScreen'

const RETRY_MS = 30_000

/** Error boundary for one screen: the player, the tabs and the other screens keep working. */
export class ScreenBoundary extends Component<{children: ReactNode}, {hasFailed: boolean}> {
  override state = {hasFailed: false}

  static getDerivedStateFromError = () => ({hasFailed: true})

  override componentDidCatch(failure: Error, errorInfo: ErrorInfo) {
    logError(String(failure), errorInfo)
  }

  tryAgain = () => this.setState({hasFailed: false})

  override render() {
    return this.state.hasFailed ? <Failed onRetry={this.tryAgain} /> : this.props.children
  }
}

/** Retries by itself, as the cause may be temporary, such as an invalid response. */
function Failed({onRetry}: {onRetry: () => void}) {
  useEffect(() => {
    const timer = setTimeout(onRetry, RETRY_MS)
    return () => clearTimeout(timer)
  }, [onRetry])
  return <MissingScreen hasFailed onRetry={onRetry} />
}
