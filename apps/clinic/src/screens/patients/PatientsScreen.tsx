/*
 * Shows the patients of the user's clinic with search, sorting, export and a button to add one.
 * The outer component settles whether there is a clinic and wraps the list in the permission
 * check; the inner one holds the search term and passes it with the sort order to `usePatients`.
 * What comes back feeds the count, the export menu and the list, which asks for the next page as
 * its end is reached. With no rows to show, the screen picks between a blank, an error, a
 * fruitless search and an empty clinic.
 */
import { LegendList } from '@legendapp/list/react-native';
import { useRouter } from 'expo-router';
import Plus from 'lucide-react-native/icons/plus';
import Search from 'lucide-react-native/icons/search';
import UserRoundSearch from 'lucide-react-native/icons/user-round-search';
import Users from 'lucide-react-native/icons/users';
import { useRef, useState } from 'react';
import { TextInput, View } from 'react-native';
import { ButtonIcon, ButtonText } from '../../components/Button';
import { ExportMenuButton } from '../../components/export/ExportMenuButton';
import { Icon } from '../../components/Icon';
import { SortMenu } from '../../components/lists/SortMenu';
import { NonIdealState, stateIcon } from '../../components/NonIdealState';
import { ProtectedButton } from '../../components/permissions/ProtectedButton';
import { ProtectedScreen } from '../../components/permissions/ProtectedScreen';
import { useProtectedNonIdealAction } from '../../components/permissions/useProtectedNonIdealAction';
import { Text } from '../../components/Text';
import { useHotkey } from '../../library/hotkeys/useHotkeys';
import { getSortScopeKey } from '../../library/lists/sorting/sortSelections';
import { useLocale } from '../../library/locale/LocaleProvider';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { formatPatientCount } from './formatPatientCount';
import { PatientListItem } from './PatientListItem';
import { PATIENT_SORT_KEYS, PATIENT_SORT_LABELS, patientListSortStore } from './patientSorts';
import { patientsExportConfig } from './patientsExportConfig';
import { usePatients } from './usePatients';

/**
 * Both abilities live outside the components, so each render passes on the same objects.
 */
const ADD = { on: 'patients', action: 'add' };
const VIEW = { on: 'patients', action: 'view' };

/**
 * Without an organization id nothing is queried, since `Patients` isn't mounted. With one, the id
 * is also the `key`: changing clinics mounts a new `Patients`, so the search term typed for one
 * clinic isn't carried over to the next.
 */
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
  // Kept exactly as typed, since it is also the value of the field. It is trimmed just for
  // choosing the empty state: a term of two spaces that finds nothing counts as no search there.
  const [searchTerm, setSearchTerm] = useState('');
  // `sorting` is spread into `SortMenu` below, so what the menu isn't to get under these names is
  // taken out first: `autoSort` is dropped, and `setSelection` is handed over as
  // `onSelectionChange`. The scope key is made from an empty object, so the clinic's id plays no
  // part in it.
  const {
    setSelection,
    autoSort: _,
    ...sorting
  } = patientListSortStore.useSort(getSortScopeKey({}), PATIENT_SORT_KEYS);
  // `serializedKey` is the `key` of the list: when it changes, the list is mounted anew and
  // doesn't keep the scroll position of the former one. `highlights` is looked up by patient id
  // and also passed as `extraData`, because rows must be drawn again when the marks change while
  // `patients` stays the same. `fetchAll` serves the export, which would otherwise hold just the
  // pages read so far.
  const {
    items: patients,
    highlights,
    filteredCount,
    isLoading,
    error,
    reload,
    fetchNextPage,
    fetchAll,
    serializedKey,
  } = usePatients({ organizationId, searchTerm, sort: sorting.sort });
  const { numberFormatter } = useLocale();
  const search = useRef<TextInput>(null);
  // `preventDefault` keeps the browser's own find bar from opening on the web. The ref is read at
  // the time of the press and may be null while the field isn't mounted, hence the `?.`.
  useHotkey('Mod+F', (press) => {
    press.preventDefault();
    search.current?.focus();
  });
  const add = () => router.push('/patients/new');
  // The action for the empty clinic goes through the same `ADD` ability as the button in the
  // header. Being a hook, it has to run on every render, even when rows are shown and the action
  // isn't used.
  const firstStep = useProtectedNonIdealAction(ADD, {
    label: 'إضافة مريض',
    icon: Plus,
    variant: 'outline',
    onPress: add,
  });

  // The order of the cases matters. Rows come first, so patients already read stay visible while
  // loading or after an error; then loading, which stays blank so that no empty state flashes up;
  // then the error, before the two cases that claim there is nothing to find. The export gets
  // `isEmpty={false}` because its bar is drawn only with rows. A missing or zero `filteredCount`
  // gives an empty text, which still grows and holds the menus at the end of the bar.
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
        {patients.length > 0 && (
          <View className="flex-row items-center gap-1 px-4 pb-1">
            <Text testID="patient-count" className="shrink grow text-sm text-typography-500">
              {filteredCount ? formatPatientCount(filteredCount, numberFormatter.format) : ''}
            </Text>
            <SortMenu
              {...sorting}
              labels={PATIENT_SORT_LABELS}
              onSelectionChange={setSelection}
              trackAs="patients"
              testID="sort-patients"
            />
            <ExportMenuButton config={patientsExportConfig} filters={{}} fetchRows={fetchAll} isEmpty={false} />
          </View>
        )}
        {patients.length > 0 ? (
          <View testID="patients" className="flex-1">
            <LegendList
              key={serializedKey}
              data={patients}
              keyExtractor={(patient) => patient.id}
              renderItem={({ item, index }) => (
                <PatientListItem
                  patient={item}
                  searchTerm={searchTerm}
                  highlights={highlights[item.id]}
                  isOdd={index % 2 === 1}
                />
              )}
              estimatedItemSize={60}
              extraData={highlights}
              onEndReached={fetchNextPage}
              keyboardShouldPersistTaps="handled"
            />
          </View>
        ) : isLoading ? null : error ? (
          <NonIdealState
            className="flex-1 px-6"
            icon={stateIcon(Users)}
            title="تعذّر عرض المرضى"
            subtitle="بياناتك محفوظة على هذا الجهاز."
            action={{ label: 'إعادة المحاولة', onPress: reload }}
          />
        ) : searchTerm.trim() ? (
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
