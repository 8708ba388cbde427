import { Component, Fragment, type ReactNode } from 'react';

interface ErrorBoundaryProps {
  /** A new key means new content, which is rendered even if the old one failed. */
  resetKey?: unknown;
  /** Renders what replaces the content after an error. */
  fallback: (error: unknown, retry: () => void) => ReactNode;
  children: ReactNode;
}

interface BoundaryState {
  failure: { error: unknown } | null;
  attempt: number;
  key: unknown;
}

/** Limits a rendering error to this part of the page. `onCaughtError` of the page's root reports it. */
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
