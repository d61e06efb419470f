import type { ReactNode } from 'react';
import { View } from 'react-native';

type Props = { show: boolean; children: ReactNode; testID?: string };

/** Marks something that waits to be seen to. */
export const NotificationDot = ({ show, children, testID = 'notification-dot' }: Props) => (
  <View>
    {children}
    {show && (
      <View
        testID={testID}
        className="pointer-events-none absolute -end-0.5 -top-0.5 size-2.5 rounded-full border border-background-0 bg-error-600"
      />
    )}
  </View>
);
