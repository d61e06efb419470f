/*
 * Renders a card that suggests making a backup before the account is deleted, with a button that
 * opens the backup settings. The check for read permission on `org_backups` comes first, and
 * without it the card leaves no trace in the layout. Both the request state and the scheduled
 * state show it.
 */
import { useRouter } from 'expo-router';
import Archive from 'lucide-react-native/icons/archive';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { Text } from '#/components/Text';
import { useCan } from '#/library/permissions/useCan';

/** Links to the clinic's backups, for members who may read them. */
export function BackupSuggestion() {
  // The router hook stands above the early return, so the hooks run in the same order whether or
  // not the card is shown.
  const router = useRouter();
  if (!useCan({ on: 'org_backups', action: 'read' }).ok) return null;
  return (
    <View className="flex-row items-center gap-3 rounded-lg border border-outline-200 p-4">
      <Icon as={Archive} className="size-5 text-typography-600" />
      <Text className="flex-1 text-sm">للاحتفاظ بنسخة من بياناتك، أنشئ نسخة احتياطية قبل حذف الحساب.</Text>
      <Button
        variant="outline"
        size="sm"
        testID="delete-account-backups-link"
        onPress={() => router.push('/settings/backups')}
      >
        <ButtonText>النسخ الاحتياطي</ButtonText>
      </Button>
    </View>
  );
}
