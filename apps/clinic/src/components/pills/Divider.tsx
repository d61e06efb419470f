import { View } from 'react-native';

/** Separates groups of pills. */
export const PillDivider = () => <View aria-hidden className="h-5 w-px self-center bg-outline-200" />;
