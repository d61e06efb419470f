import { LegendList } from '@legendapp/list/react-native';
import { useRouter } from 'expo-router';
import Plus from 'lucide-react-native/icons/plus';
import Search from 'lucide-react-native/icons/search';
import UserRoundSearch from 'lucide-react-native/icons/user-round-search';
import Users from 'lucide-react-native/icons/users';
import { useRef, useState } from 'react';
import { TextInput, View } from 'react-native';
import { ButtonIcon, ButtonText } from '../../components/Button';
import { Icon } from '../../components/Icon';
import { NonIdealState, stateIcon } from '../../components/NonIdealState';
import { ProtectedButton } from '../../components/permissions/ProtectedButton';
import { ProtectedScreen } from '../../components/permissions/ProtectedScreen';
import { useProtectedNonIdealAction } from '../../components/permissions/useProtectedNonIdealAction';
import { Text } from '../../components/Text';
import { useHotkey } from '../../library/hotkeys/useHotkeys';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { PatientListItem } from './PatientListItem';
import { usePatients } from './usePatients';

const ADD = { on: 'patients', action: 'add' };
const VIEW = { on: 'patients', action: 'view' };

export function PatientsScreen() {
  const { organizationId } = useNullableOrganization();
  return organizationId ? (
    <ProtectedScreen ability={VIEW}>
      <Patients key={organizationId} organizationId={organizationId} />
    </ProtectedScreen>
  ) : (
    <NonIdealState
      className="flex-1 px-6"
      icon={stateIcon(Users)}
      title="لا توجد عيادة"
      subtitle="لا ينتمي حسابك إلى عيادة بعد."
    />
  );
}

function Patients({ organizationId }: { organizationId: string }) {
  const router = useRouter();
  const [searchTerm, setSearchTerm] = useState('');
  const { patients, isLoading, loadMore } = usePatients({ organizationId, searchTerm });
  const search = useRef<TextInput>(null);
  useHotkey('Mod+F', (press) => {
    press.preventDefault();
    search.current?.focus();
  });
  const add = () => router.push('/patients/new');
  const firstStep = useProtectedNonIdealAction(ADD, {
    label: 'إضافة مريض',
    icon: Plus,
    variant: 'outline',
    onPress: add,
  });

  return (
    <View className="flex-1 bg-background-0">
      <View className="mx-auto w-full max-w-240 flex-1">
        <View className="flex-row items-center justify-between px-4 pt-4">
          <Text role="heading" className="font-semibold text-lg">
            المرضى
          </Text>
          <ProtectedButton ability={ADD} onPress={add} testID="add-patient-button">
            <ButtonIcon as={Plus} />
            <ButtonText>إضافة مريض</ButtonText>
          </ProtectedButton>
        </View>
        <View className="mx-4 my-3 h-11 flex-row items-center gap-2 rounded-md bg-background-100 px-3">
          <Icon as={Search} className="size-5 text-typography-500" />
          <TextInput
            ref={search}
            role="searchbox"
            aria-label="بحث"
            placeholder="بحث"
            placeholderTextColorClassName="accent-typography-500"
            value={searchTerm}
            onChangeText={setSearchTerm}
            className="h-11 flex-1 text-start font-sans text-base text-typography-900 outline-0"
          />
        </View>
        {patients.length > 0 ? (
          <View testID="patients" className="flex-1">
            <LegendList
              data={patients}
              keyExtractor={(patient) => patient.id}
              renderItem={({ item, index }) => (
                <PatientListItem patient={item} searchTerm={searchTerm} isOdd={index % 2 === 1} />
              )}
              estimatedItemSize={60}
              onEndReached={loadMore}
              keyboardShouldPersistTaps="handled"
            />
          </View>
        ) : isLoading ? null : searchTerm.trim() ? (
          <NonIdealState
            className="flex-1 px-6"
            icon={stateIcon(UserRoundSearch)}
            title="لا نتائج مطابقة"
            subtitle="جرّب جزءًا من الاسم أو من رقم الهاتف."
          />
        ) : (
          <NonIdealState
            className="flex-1 px-6"
            icon={stateIcon(Users)}
            title="لا مرضى بعد"
            subtitle="أضف أوّل مريض إلى عيادتك."
            action={firstStep}
          />
        )}
      </View>
    </View>
  );
}
