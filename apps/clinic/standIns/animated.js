import View from 'react-native-web/dist/exports/View';

/**
 * Stands for React Native's own animations in browsers, where nothing moves by them. The router keeps the heights of
 * headers in their values, and runs one that takes no time whenever another tab is shown: something may wait for its end.
 */
class Value {
  setValue() {}
}

const moveAtOnce = () => ({ start: (onEnd) => onEnd?.({ finished: true }) });

export default { Value, View, parallel: moveAtOnce, timing: moveAtOnce };
