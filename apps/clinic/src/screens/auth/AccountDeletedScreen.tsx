/*
 * Tells the user that the account is gone and offers the way back to signing in. The button
 * replaces the route, so going back doesn't lead to this screen again.
 */
import { useRouter } from 'expo-router';
import UserRoundX from 'lucide-react-native/icons/user-round-x';
import { useEffect } from 'react';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useDocumentTitle } from '#/device/documentTitle';
import { lastKnownDeletionSchedule$ } from '#/library/user/accountDeletion';

/** Shown once the user's account has been deleted for good. */
export function AccountDeletedScreen() {
  const router = useRouter();
  useDocumentTitle('تم حذف الحساب');
  // Clears the remembered deletion schedule once, on mount, as it would otherwise outlive the
  // account it belongs to.
  useEffect(() => lastKnownDeletionSchedule$.set(null), []);
  return (
    <View className="flex-1 items-center justify-center bg-background-0 px-6">
      <NonIdealState
        isPage
        testID="account-deleted"
        icon={stateIcon(UserRoundX)}
        title="تم حذف حسابك"
        subtitle="حُذفت بياناتك الشخصية نهائيًا، ومُسحت البيانات المحلية من هذا الجهاز."
        action={{ label: 'العودة إلى تسجيل الدخول', onPress: () => router.replace('/auth') }}
      />
    </View>
  );
}
