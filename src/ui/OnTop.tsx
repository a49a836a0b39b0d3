/** Stands in a layer over the window: what lies below is there for nobody. A phone sees to that itself. */
export const OnTop = () => null;
