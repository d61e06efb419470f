import { View } from 'react-native';
import { NonIdealState, waitingIcon } from './NonIdealState';

type Props = { title?: string; subtitle?: string; testID?: string };

/** Fills the place of content that is still loading. */
export const LoadingState = ({ title, subtitle, testID = 'loading-state' }: Props) => (
  <View testID={testID} className="flex-1 items-center justify-center p-6">
    <NonIdealState title={title} subtitle={subtitle} icon={waitingIcon} variant="compact" />
  </View>
);
