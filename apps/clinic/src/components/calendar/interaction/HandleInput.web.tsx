import { View } from 'react-native';

/** A plain view: in browsers the grid's own listener hears a finger here, and finds the handle with `isHandle`. */
export const HandleInput = View;
