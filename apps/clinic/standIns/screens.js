/**
 * Stands for react-native-screens in browsers. There a screen is an element like any other, and this is all that is
 * asked of the package.
 */
export const enableFreeze = () => {};
export const featureFlags = { experiment: {} };
