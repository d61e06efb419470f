/*
 * Fills the page with a notice that the clinic is banned, with support as the main action. If the
 * user belongs to another clinic that isn't banned, a second button switches to it.
 */
import Ban from 'lucide-react-native/icons/ban';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { openSupport } from '#/components/support/openSupport';
import { type OrganizationSummary, useNullableOrganization } from '#/library/user/organizationContext';
import { ShellBackdrop } from './ShellBackdrop';

const EXPLANATION =
  'لا يمكن لأي من أعضائها الوصول إلى بياناتها. حسابك الشخصي ليس محظورًا.\nإذا كنت تعتقد أن هذا القرار خاطئ، يمكنك التواصل مع الدعم الفنّي';

/** Replaces the tabs of a banned clinic. Its rows are gone from the device, as if all patients were lost. */
export function BannedClinicState({ clinic }: { clinic: OrganizationSummary }) {
  const { allOrganizations, setSelectedOrganizationId } = useNullableOrganization();
  // Takes the first match in list order and skips entries without an id, which could not be
  // selected. With no match, the second button is left out.
  const otherClinic = allOrganizations.find(({ id, isBanned }) => id && !isBanned);
  return (
    <ShellBackdrop>
      <NonIdealState
        isPage
        testID="banned-clinic-state"
        icon={stateIcon(Ban)}
        title={`قمنا بحظر «${clinic.name}»`}
        subtitle={EXPLANATION}
        action={{
          label: 'التواصل مع الدعم الفنّي',
          testID: 'banned-clinic-contact-support',
          // Wrapped so that the press event is not passed on as an argument.
          onPress: () => openSupport(),
        }}
        secondaryAction={
          otherClinic && {
            label: `الانتقال إلى «${otherClinic.name}»`,
            testID: 'banned-clinic-open-other',
            onPress: () => setSelectedOrganizationId(otherClinic.id),
          }
        }
      />
    </ShellBackdrop>
  );
}
