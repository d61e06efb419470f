import type { TextStyle } from 'react-native';

const NONE: Readonly<TextStyle> = Object.freeze({});

/** Names of files run as the application around them does, also those that begin with Latin letters. */
export const textDirectionOf = (_text: string) => 'rtl' as const;
/** What a name needs besides to run that way: nothing, within the application. */
export const directionStyle = (_text: string) => NONE;
