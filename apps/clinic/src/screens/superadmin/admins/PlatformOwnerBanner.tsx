/*
 * Holds two notices about owners of the platform, and the view that shows one of them above a
 * button to close. It checks no roles itself: the caller decides when to show it.
 */
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';

export const OWNER_ROLES_NOT_EDITABLE =
  'هذا المستخدم مالك للمنصّة — لا يمكن تعديل أدواره من التطبيق؛ تُدار مباشرةً في قاعدة البيانات.';
/**
 * `PlatformPermissionsFormLayer` shows this when the operator's roles include `superadmin_owner`.
 */
export const OWNER_PERMISSIONS_NOT_EDITABLE =
  'هذا المستخدم مالك للمنصّة — لديه كافة الصلاحيات ولا يمكن تعديلها من التطبيق.';

type Props = { message: string; onClose: () => void; testID: string };

/** Replaces a form whose subject is an owner of the platform. */
export const PlatformOwnerBanner = ({ message, onClose, testID }: Props) => (
  <View testID={testID} className="gap-4">
    <Text role="heading" className="font-semibold text-sm">
      {message}
    </Text>
    <View className="flex-row justify-end">
      <Button variant="outline" action="secondary" onPress={onClose} testID="owner-banner-close">
        <ButtonText>إلغاء</ButtonText>
      </Button>
    </View>
  </View>
);
