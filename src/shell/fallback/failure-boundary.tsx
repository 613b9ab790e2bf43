import { Component, type ReactNode } from 'react';
import { reportHandled } from '@/core/crash-reports';
import { clearFocusCache } from '@/core/data/focus-cache';
import { ErrorScreen } from './error-screen';

type FailureBoundaryProps = {
  /** Tells reports apart. */
  tags: { where: string; section?: string };
  children: ReactNode;
};

/** Holds a failure to the screen it happened in: all others stay open, with what was typed there. */
export class FailureBoundary extends Component<FailureBoundaryProps, { failed: boolean }> {
  state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  componentDidCatch(error: unknown) {
    reportHandled(error, this.props.tags);
  }

  /** Draws the screen from fresh data: with what it failed over, it would fail again. */
  private retry = async () => {
    await clearFocusCache().catch(() => {});
    this.setState({ failed: false });
  };

  render() {
    return this.state.failed ? <ErrorScreen onRetry={this.retry} /> : this.props.children;
  }
}
