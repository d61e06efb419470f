import { Component, type ReactNode } from 'react';
import { createLogger } from '#/library/logging/createLogger';
import { loadLostContent } from '../lazyPart';

const logger = createLogger('ErrorBoundary');

type Failure = { error: unknown; resetErrorBoundary: () => void };
type Props = {
  children: ReactNode;
  renderFailure: (failure: Failure) => ReactNode;
  /** Identifies what the children show: when it changes after a failure, they are rendered again. */
  subject?: string;
};
type State = { failure: { error: unknown } | null };

/** Keeps a failure to the part of the screen in which it happened. Its logger passes the error on to the reports. */
export class ErrorBoundary extends Component<Props, State> {
  override state: State = { failure: null };

  static getDerivedStateFromError = (error: unknown): State => ({ failure: { error } });

  override componentDidCatch(error: unknown, { componentStack }: { componentStack?: string | null }) {
    logger.error('A part of the screen failed', error, { componentStack: componentStack ?? null });
  }

  override componentDidUpdate({ subject }: Props) {
    if (this.state.failure && subject !== this.props.subject) this.reset();
  }

  override componentWillUnmount() {
    if (this.state.failure) loadLostContent();
  }

  private reset = () => {
    loadLostContent();
    this.setState({ failure: null });
  };

  override render() {
    const { failure } = this.state;
    return failure
      ? this.props.renderFailure({ error: failure.error, resetErrorBoundary: this.reset })
      : this.props.children;
  }
}
