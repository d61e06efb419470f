/*
 * Chooses what stands in place of the rows when there are none. NoRows receives two answers: a
 * hint to type on for a search that is too short, and, as its children, the state of a clinic
 * without patients. The latter offers to add or import patients to members who may add them, and
 * has a plain title for the others.
 */
import Plus from 'lucide-react-native/icons/plus';
import UserRoundPlus from 'lucide-react-native/icons/user-round-plus';
import UserRoundSearch from 'lucide-react-native/icons/user-round-search';
import type { ComponentProps } from 'react';
import { NoRows } from '#/components/lists/NoRows';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { deviceContacts } from '#/device/contacts';
import { useCan } from '#/library/permissions/useCan';
import { ADD_PATIENTS } from '#/records/patients/patientAbilities';

type Props = Omit<ComponentProps<typeof NoRows>, 'name' | 'icon' | 'nothingFound' | 'children'> & {
  searchTerm: string;
  onAdd: () => void;
  onImport: () => void;
};

const noPatientIcon = stateIcon(UserRoundPlus);
const searchIcon = stateIcon(UserRoundSearch);
/**
 * Compared with the untrimmed length: "هن" has 2 characters and brings the hint, "هند" has 3 and
 * doesn't. "12" is exempt, as it consists of digits.
 */
const SHORTEST_FULL_SEARCH = 3;
const TYPE_ON = { title: 'تابِع الكتابة…', subtitle: 'اكتب ٣ أحرف على الأقل لبدء البحث', action: undefined };

/** Says why there is no patient to see, and what to do about it. */
export function PatientsEmptyState({ searchTerm, onAdd, onImport, ...props }: Props) {
  const { ok: canAdd } = useCan(ADD_PATIENTS);
  // A file number is found whole, however short it is.
  const isTyping = searchTerm !== '' && searchTerm.length < SHORTEST_FULL_SEARCH && !/^\p{N}+$/u.test(searchTerm);
  // Importing is offered under the same ability as adding, since it adds patients, too.
  return (
    <NoRows {...props} name="المرضى" icon={searchIcon} nothingFound={isTyping ? TYPE_ON : undefined}>
      {canAdd ? (
        <NonIdealState
          icon={noPatientIcon}
          title="لم تُضِف أي مريض بعدُ"
          subtitle="أضف مريضك الأوّل لبدء استخدام كورفيلان"
          action={{ label: 'إضافة مريض جديد', icon: Plus, onPress: onAdd, testID: 'add-first-patient' }}
          secondaryAction={{
            label: deviceContacts === 'unsupported' ? 'استيراد المرضى من ملف' : 'استيراد المرضى من قائمة الهاتف',
            action: 'primary',
            onPress: onImport,
            testID: 'import-first-patients',
          }}
        />
      ) : (
        <NonIdealState icon={noPatientIcon} title="لا مرضى لعرضهم بعد" />
      )}
    </NoRows>
  );
}
