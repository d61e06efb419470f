import { View } from 'react-native';

/** The grid hears of a finger here itself, and finds the handle with `isHandle`. */
export const HandleInput = View;
