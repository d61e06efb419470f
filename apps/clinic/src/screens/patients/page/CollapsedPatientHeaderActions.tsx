/*
 * Offers a patient's actions in the collapsed header. Phone and WhatsApp become buttons of their
 * own, the others go into one menu, and the props that are left over pass on to
 * `CollapsedActions`, which does the collapsing.
 */
import { IconButton } from '#/components/IconButton';
import { ActionsMenu } from '#/components/layers/ActionsMenu';
import { CollapsedActions } from '#/components/tabs/CollapsedActions';
import type { CollapsingHeader } from '#/components/tabs/headerCollapse';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import type { PatientAction } from '#/records/patients/actions/usePatientActions';

/**
 * Each action may be absent; an absent one gets neither a button nor a place in the menu.
 */
type Props = CollapsingHeader &
  Partial<Record<`${'phone' | 'whatsapp' | 'schedule' | 'calendar' | 'edit' | 'archive'}Action`, PatientAction>>;

/** What stays at hand while a patient's details are scrolled away: call, chat, and a menu with the rest. */
export function CollapsedPatientHeaderActions({
  phoneAction,
  whatsappAction,
  scheduleAction,
  calendarAction,
  editAction,
  archiveAction,
  ...collapse
}: Props) {
  const checker = useAbilityChecker();
  const buttons = [phoneAction, whatsappAction].filter((action) => action !== undefined);
  // An action without an ability is open to everyone. One that names an ability is left out while
  // there is no checker, or when the checker refuses it. The order here is the order in the menu.
  const others = [scheduleAction, calendarAction, editAction, archiveAction]
    .filter((action) => action !== undefined)
    .filter(({ ability }) => !ability || checker?.can(ability))
    .map((action) => ({ ...action, isDestructive: action.actionType === 'negative' }));
  // Decided after the filtering, so a user who may do none of the actions gets no empty bar.
  if (buttons.length + others.length === 0) return null;
  return (
    <CollapsedActions {...collapse}>
      {buttons.map(({ id, type, icon, label, onPress }) => (
        <IconButton
          key={id}
          look="outline"
          icon={icon}
          label={label}
          testID={`collapsed-patient-${type}`}
          onPress={onPress}
        />
      ))}
      {others.length > 0 && <ActionsMenu place="bar" actions={others} testID="collapsed-patient-menu" />}
    </CollapsedActions>
  );
}
