import { Component, type ReactNode } from "react";

interface BoundaryProps {
  /** Stands in the place of the content once a view in it has thrown. */
  fallback: (error: unknown) => ReactNode;
  children: ReactNode;
}

/** Keeps the error of a view from taking the rest of the app with it. */
export class Boundary extends Component<BoundaryProps, { failure?: { error: unknown } }> {
  override state: { failure?: { error: unknown } } = {};

  static getDerivedStateFromError(error: unknown) {
    return { failure: { error } };
  }

  override render(): ReactNode {
    const { failure } = this.state;
    return failure ? this.props.fallback(failure.error) : this.props.children;
  }
}
