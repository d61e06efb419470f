import { View } from 'react-native';

/** Parts runs of pills. */
export const PillDivider = () => <View aria-hidden className="h-5 w-px self-center bg-outline-200" />;
