/*
 * Renders a compact notice with an icon, a title and a subtitle, and below it a single button that
 * calls `onClose`.
 */
import ShieldX from 'lucide-react-native/icons/shield-x';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';

/**
 * Made once for the module, so that each render without an `icon` of its own passes the same value
 * to `NonIdealState`.
 */
const refused = stateIcon(ShieldX);

type Props = {
  title: string;
  subtitle: string;
  onClose: () => void;
  closeLabel?: string;
  icon?: ReturnType<typeof stateIcon>;
  testID?: string;
  closeTestID?: string;
};

/** Shown instead of a form that the user may not use. */
export const RefusalState = ({
  title,
  subtitle,
  onClose,
  closeLabel = 'إغلاق',
  icon = refused,
  testID,
  closeTestID,
}: Props) => (
  <View className="gap-4 py-4">
    <NonIdealState
      variant="compact"
      direction="horizontal"
      icon={icon}
      title={title}
      subtitle={subtitle}
      className="self-start"
      testID={testID}
    />
    <View className="flex-row justify-end">
      <Button variant="outline" action="secondary" onPress={onClose} testID={closeTestID}>
        <ButtonText>{closeLabel}</ButtonText>
      </Button>
    </View>
  </View>
);
