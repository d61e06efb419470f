import View from 'react-native-web/dist/exports/View';

/*
 * Stands for React Native's own animations in browsers, where nothing moves by them. The router keeps the heights of
 * headers in a `Value`, and starts an animation of no length whenever another tab is shown: its end must be reported.
 */

class Value {
  setValue() {}
}

const moveAtOnce = () => ({ start: (onEnd) => onEnd?.({ finished: true }) });

export default { Value, View, parallel: moveAtOnce, timing: moveAtOnce };
