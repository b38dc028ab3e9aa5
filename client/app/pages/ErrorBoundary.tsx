import { Component, type ErrorInfo, type ReactNode } from 'react';
import { renewIfOutdated } from '../renewal/renewal';
import { ErrorScreen } from './ErrorScreen';

type Props = { inline?: boolean; children: ReactNode };
type State = { hasError: boolean; error: Error | null };

const FINE: State = { hasError: false, error: null };

/** A screen that fails while it is drawn gives way to one that says so and can try again. */
export class ErrorBoundary extends Component<Props, State> {
  override state = FINE;

  static getDerivedStateFromError(error: Error): State {
    return { hasError: true, error };
  }

  override componentDidCatch(error: Error, info: ErrorInfo) {
    console.error('[ErrorBoundary] Uncaught error:', error, info.componentStack);
    void renewIfOutdated();
  }

  reset = () => this.setState(FINE);

  override render() {
    const { hasError, error } = this.state;
    if (!hasError) return this.props.children;
    return <ErrorScreen message={error?.message ?? ''} onReset={this.reset} inline={this.props.inline} />;
  }
}
