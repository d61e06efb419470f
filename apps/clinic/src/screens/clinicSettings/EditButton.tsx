import type { Ability } from '@quorvelane/domain/permissions';
import Pencil from 'lucide-react-native/icons/pencil';
import { View } from 'react-native';
import { IconButton } from '#/components/IconButton';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';

type Props = { label: string; onPress: () => void; testID: string };

/** With `ability`, a member who lacks that permission is told why the button does nothing. */
export const EditButton = ({ ability, ...props }: Props & { ability?: Ability }) => {
  const look = { icon: Pencil, look: 'row', ...props } as const;
  return (
    <View className="rtl:-scale-x-100">
      {ability ? <ProtectedButton as={IconButton} ability={ability} {...look} /> : <IconButton {...look} />}
    </View>
  );
};
