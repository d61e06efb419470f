import { useRouter } from 'expo-router';
import Check from 'lucide-react-native/icons/check';
import LogOut from 'lucide-react-native/icons/log-out';
import { Pressable, ScrollView, View } from 'react-native';
import { Button } from '../../components/Button';
import { Icon } from '../../components/Icon';
import { ScreenHeader } from '../../components/ScreenHeader';
import { Text } from '../../components/Text';
import { useSupabaseSession } from '../../library/session/useSupabaseSession';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { useUser } from '../../library/user/userContext';
import { getFullName } from '../../utils/getFullName';
import { useAskAndSignOut } from './useAskAndSignOut';

/** Who is signed in, which clinic is open, and the way out. */
export function AccountScreen() {
  const [session] = useSupabaseSession();
  const { profile } = useUser();
  const signOut = useAskAndSignOut();
  return (
    <ScrollView className="flex-1 bg-background-0" contentContainerClassName="mx-auto w-full max-w-160 pb-8">
      <ScreenHeader title="الحساب" />
      <View className="gap-1 px-4">
        <Text className="font-medium">{profile ? getFullName(profile) : ''}</Text>
        <Text className="text-sm text-typography-500">{session?.user.email}</Text>
      </View>
      <Clinics />
      <View className="mt-8 items-start px-4">
        <Button look="destructive" icon={LogOut} title="تسجيل الخروج" testID="sign-out-button" onPress={signOut} />
      </View>
    </ScrollView>
  );
}

function Clinics() {
  const router = useRouter();
  const { organizationId, allOrganizations, setSelectedOrganizationId } = useNullableOrganization();
  return (
    <View role="radiogroup" aria-label="العيادة">
      <Text role="heading" className="px-4 pt-6 pb-2 font-semibold text-sm text-typography-700">
        العيادة
      </Text>
      {allOrganizations.map(({ id, name }) => (
        <Pressable
          key={id}
          role="radio"
          aria-checked={id === organizationId}
          onPress={() => {
            setSelectedOrganizationId(id);
            router.navigate('/patients');
          }}
          className={`min-h-14 flex-row items-center gap-3 px-4 active:bg-background-200 ${id === organizationId ? 'bg-primary-100' : 'web:hover:bg-background-100'}`}
        >
          <Text className="flex-1 font-medium">{name}</Text>
          {id === organizationId ? <Icon as={Check} className="size-5 text-primary-700" /> : null}
        </Pressable>
      ))}
    </View>
  );
}
