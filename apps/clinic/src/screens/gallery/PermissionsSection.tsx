/*
 * Shows how the same guarded action looks when it is allowed and when it is refused for different
 * reasons. `checkerIn` turns a short description of a situation into an AbilityChecker, and each
 * checker is provided to its own group of buttons and a menu. Those controls ask for one shared
 * ability, so the differences between groups come from the checker and the differences inside a
 * group from the chosen effect. A guarded screen and an empty state follow, both under the checker
 * without the permission.
 */
import {
  AbilityChecker,
  ConnectivityChecker,
  type OrgLock,
  PermissionChecker,
  type ReadOnlyScope,
} from '@quorvelane/domain/permissions';
import Users from 'lucide-react-native/icons/users';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import type { DenialEffect } from '#/components/permissions/denialEffects';
import { PermissionHelpContent } from '#/components/permissions/PermissionHelpContent';
import { PermissionHelpProvider } from '#/components/permissions/PermissionHelpProvider';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import type { PermissionHelpBodyProps } from '#/components/permissions/ResponsiblePartiesBody';
import { ProtectedUiCopyProvider } from '#/components/permissions/refusalTexts/ProtectedUiCopyProvider';
import { StepUpProvider } from '#/components/permissions/stepUp';
import { useMenuItemProtectProps } from '#/components/permissions/useMenuItemProtectProps';
import { useProtectedNonIdealAction } from '#/components/permissions/useProtectedNonIdealAction';
import { showToast } from '#/components/toast';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { requestStepUp } from '#/library/session/stepUp';
import { StepUpChallengeModal } from '../auth/stepUp/StepUpChallengeModal';
import { Sample } from './Sample';

/**
 * Shared by the buttons, the menu item, the screen and the empty state, so that they all put the
 * same question to the checker.
 */
const DISABLE_MEMBER = { on: 'team_members', action: 'disable' };

/**
 * Every field is optional, so a caller names only what departs from the normal case.
 */
type Situation = { isHeld?: boolean; isOffline?: boolean; orgLock?: OrgLock; readOnlyScope?: ReadOnlyScope };

/**
 * The defaults describe the unhindered case: `checkerIn({})` is held, online, and has neither a
 * lock nor a read-only scope. `checkerIn({ isOffline: true })` changes the connectivity alone, so
 * a refusal can be traced to one cause.
 */
const checkerIn = ({ isHeld = true, isOffline = false, orgLock, readOnlyScope }: Situation) => {
  // Wraps a constant in the get and subscribe shape that the connectivity checker takes. The value
  // cannot change, so subscribe never calls its listener and returns an unsubscribe function with
  // nothing to undo.
  const always = (value: boolean) => ({ get: () => value, subscribe: () => () => {} });
  // Sync counts as complete whatever is asked about, which leaves `isOffline` as the only
  // connectivity input that varies. A missing lock is passed as null, while a missing read-only
  // scope stays undefined.
  return new AbilityChecker({
    permission: new PermissionChecker({
      userId: 'rana',
      orgId: 'clinic',
      memberId: 'rana',
      roles: ['admin'],
      resolved: { team_members: { delete: isHeld } },
      orgLock: orgLock ?? null,
    }),
    connectivity: new ConnectivityChecker({ isOffline: always(isOffline), syncCompleteFor: () => always(true) }),
    readOnlyScope,
  });
};

/**
 * Named because it is used twice: as one of the situations and again around the guarded screen and
 * the empty state.
 */
const denied = checkerIn({ isHeld: false });
/**
 * The checkers are created once at module load, so a render hands each provider the same instance
 * as before. The titles serve as React keys and must stay distinct. In the deletion entry month 2
 * means March, because Date counts months from zero, and getTime turns the local time into
 * milliseconds.
 */
const situations = [
  ['مسموح', checkerIn({})],
  ['بلا صلاحية', denied],
  ['دون إنترنت', checkerIn({ isOffline: true })],
  [
    'عيادة ستُحذف',
    checkerIn({ orgLock: { code: 'pending_deletion', scheduledFor: new Date(2027, 2, 5, 12).getTime() } }),
  ],
  ['مريض مؤرشف: لا يظهر شيء', checkerIn({ readOnlyScope: { code: 'patient_archived' } })],
] as const;

/**
 * Each pair is a button label and the effect passed to it. The first passes undefined, which
 * leaves the choice to ProtectedButton. With five situations and six effects the section draws 30
 * buttons.
 */
const effects: readonly (readonly [string, DenialEffect | undefined])[] = [
  ['تلقائي', undefined],
  ['معطّل مع السبب', 'disable-with-tooltip'],
  ['السبب عند الضغط', 'deny'],
  ['من يمكنه المساعدة', 'explain'],
  ['بعد التحقّق', 'step-up'],
  ['مخفيّ', 'hide'],
];

/**
 * Buttons, menu and empty state share this handler, so the toast shows that a press got through.
 * The menu runs it for either of its items, because the key it passes is ignored.
 */
const tellDone = () => showToast({ id: 'guarded', text: 'نُفّذ الإجراء' });

const colleagues = [
  { id: '1', userId: '1', name: 'رنا الحلبي', roleLabel: 'المالك' },
  { id: '2', userId: '2', name: 'سامر خوري', roleLabel: 'مدير' },
];
/**
 * Answers with a fixed list of two people, so only the payload depends on what was refused. It is
 * declared at module level because a component created during render would be a new type each time
 * and would remount.
 */
const Help = ({ payload }: PermissionHelpBodyProps) => (
  <PermissionHelpContent result={{ tier: 'members', people: colleagues }} payload={payload} />
);

/**
 * The copy, step-up and help providers wrap the section once, while the ability checker is
 * provided anew for each situation. A control therefore has to sit inside one of the inner
 * providers to get the answer meant for its group.
 */
export function PermissionsSection() {
  return (
    <ProtectedUiCopyProvider>
      <StepUpProvider request={requestStepUp}>
        <StepUpChallengeModal />
        <PermissionHelpProvider Body={Help}>
          {situations.map(([title, checker]) => (
            <AbilityCheckerProvider key={title} value={checker}>
              <Sample title={title}>
                {effects.map(([label, effect]) => (
                  <ProtectedButton
                    key={label}
                    ability={DISABLE_MEMBER}
                    effect={effect}
                    variant="outline"
                    onPress={tellDone}
                  >
                    <ButtonText>{label}</ButtonText>
                  </ProtectedButton>
                ))}
                <GuardedMenu />
              </Sample>
            </AbilityCheckerProvider>
          ))}
          <AbilityCheckerProvider value={denied}>
            <View className="flex-row flex-wrap items-start justify-around gap-8">
              <View>
                <ProtectedScreen ability={DISABLE_MEMBER}>{null}</ProtectedScreen>
              </View>
              <EmptyTeam />
            </View>
          </AbilityCheckerProvider>
        </PermissionHelpProvider>
      </StepUpProvider>
    </ProtectedUiCopyProvider>
  );
}

/**
 * A component of its own so that its hook runs below the AbilityCheckerProvider of each situation.
 * Called directly in PermissionsSection, the hook would run above all of them.
 */
function GuardedMenu() {
  // The two flags act differently: `isHidden` removes the second item from the menu, while
  // `isDisabled` leaves it in place but disabled. The call item is not guarded, so the menu has at
  // least one entry in every situation.
  const { isHidden, isDisabled } = useMenuItemProtectProps({ ability: DISABLE_MEMBER });
  return (
    <ResponsiveMenu
      label="خيارات العضو"
      onAction={tellDone}
      trigger={(props) => (
        <Button variant="outline" {...props}>
          <ButtonText>قائمة</ButtonText>
        </Button>
      )}
    >
      {({ Item, Label }) => (
        <>
          <Item key="call">
            <Label>اتصال</Label>
          </Item>
          {!isHidden && (
            <Item key="disable" isDisabled={isDisabled}>
              <Label>تعطيل العضوية</Label>
            </Item>
          )}
        </>
      )}
    </ResponsiveMenu>
  );
}

/**
 * Also a separate component so that its hook runs under the refusing checker. The hook is called
 * inside a prop, but it still runs on every render and in the same order, as React requires.
 */
const EmptyTeam = () => (
  <NonIdealState
    icon={stateIcon(Users)}
    title="لا أعضاء بعد"
    subtitle="ادعُ زملاءك إلى عيادتك."
    action={useProtectedNonIdealAction(DISABLE_MEMBER, { label: 'دعوة عضو', onPress: tellDone })}
  />
);
