import { CrashView } from 'bolm-ui/crash-view';
import { cx } from 'bolm-ui/cx';
import { Component, Fragment, type ReactNode } from 'react';

interface AreaErrorBoundaryProps {
  /** The area's own box, which holds the content or what stands in its place. */
  className: string;
  /** A new key means new content: an old failure no longer counts. */
  resetKey?: string | null;
  children: ReactNode;
}

interface BoundaryState {
  failure: { error: unknown } | null;
  attempt: number;
  key: string | null | undefined;
}

/** Keeps a failure while drawing inside its area; the page root's hook reports it. */
export class AreaErrorBoundary extends Component<AreaErrorBoundaryProps, BoundaryState> {
  override state: BoundaryState = { failure: null, attempt: 0, key: this.props.resetKey };

  static getDerivedStateFromError(error: unknown): Partial<BoundaryState> {
    return { failure: { error } };
  }

  static getDerivedStateFromProps(
    { resetKey }: AreaErrorBoundaryProps,
    { key }: BoundaryState,
  ): Partial<BoundaryState> | null {
    return resetKey === key ? null : { failure: null, key: resetKey };
  }

  private retry = () => this.setState(({ attempt }) => ({ failure: null, attempt: attempt + 1 }));

  override render() {
    const { className, children } = this.props;
    const { failure, attempt } = this.state;
    if (!failure) {
      return (
        <div className={className}>
          <Fragment key={attempt}>{children}</Fragment>
        </div>
      );
    }
    const { error } = failure;
    return (
      <div className={cx(className, 'area-crash')}>
        <CrashView onRetry={this.retry} detail={error instanceof Error ? error.message : String(error)} />
      </div>
    );
  }
}
