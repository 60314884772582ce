import { Component, type ReactNode } from "react";

interface BoundaryProps {
  /** Stands in the place of the content once a view in it has thrown. */
  fallback: (error: unknown, tryAgain: () => void) => ReactNode;
  children: ReactNode;
}

/** Keeps the error of a view from taking the rest of the app with it. */
export class Boundary extends Component<
  BoundaryProps,
  { failure?: { error: unknown } | undefined }
> {
  override state: { failure?: { error: unknown } | undefined } = {};

  static getDerivedStateFromError(error: unknown) {
    return { failure: { error } };
  }

  private readonly tryAgain = (): void => this.setState({ failure: undefined });

  override render(): ReactNode {
    const { failure } = this.state;
    return failure ? this.props.fallback(failure.error, this.tryAgain) : this.props.children;
  }
}
