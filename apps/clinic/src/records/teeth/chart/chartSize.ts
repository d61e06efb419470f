/**
 * The chart's size in its own units. In a file of its own, so that the space is reserved before the chart has loaded.
 */
export const CHART_SIZE = { width: 289, height: 358 };
