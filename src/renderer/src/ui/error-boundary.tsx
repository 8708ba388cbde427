import { Component, Fragment, type ReactNode } from 'react';

interface ErrorBoundaryProps {
  /** A new key means new content: an old failure no longer counts. */
  resetKey?: unknown;
  /** What stands in the place of the content. */
  fallback: (error: unknown, retry: () => void) => ReactNode;
  children: ReactNode;
}

interface BoundaryState {
  failure: { error: unknown } | null;
  attempt: number;
  key: unknown;
}

/** Keeps a failure while drawing to its own place; the page root's hook reports it. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, BoundaryState> {
  override state: BoundaryState = { failure: null, attempt: 0, key: this.props.resetKey };

  static getDerivedStateFromError(error: unknown): Partial<BoundaryState> {
    return { failure: { error } };
  }

  static getDerivedStateFromProps(
    { resetKey }: ErrorBoundaryProps,
    { key }: BoundaryState,
  ): Partial<BoundaryState> | null {
    return resetKey === key ? null : { failure: null, key: resetKey };
  }

  private retry = () => this.setState(({ attempt }) => ({ failure: null, attempt: attempt + 1 }));

  override render() {
    const { failure, attempt } = this.state;
    if (failure) return this.props.fallback(failure.error, this.retry);
    return <Fragment key={attempt}>{this.props.children}</Fragment>;
  }
}
