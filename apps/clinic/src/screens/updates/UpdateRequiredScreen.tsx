/*
 * Shows a full-screen modal from the moment an update is required until a check settles that it no
 * longer is. The shared update state feeds everything: whether the screen is needed, its button's
 * label and its status line. Pressing the button applies a found update or else checks anew, and
 * both report back through that same state. Meanwhile a timer repeats the check in the background,
 * pausing while a check or download is running.
 */
import { useValue } from '@legendapp/state/react';
import Check from 'lucide-react-native/icons/check';
import CloudDownload from 'lucide-react-native/icons/cloud-download';
import Download from 'lucide-react-native/icons/download';
import RefreshCw from 'lucide-react-native/icons/refresh-cw';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { Button, ButtonIcon, type ButtonProps, ButtonText } from '#/components/Button';
import { Icon } from '#/components/Icon';
import { Modal } from '#/components/layers/Modal';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { applyFoundUpdate, UPDATE_NOT_STARTED } from '#/components/updates/applyFoundUpdate';
import { dismissQuestions } from '#/device/alert/questions';
import { checkForUpdates } from '#/library/installOrUpdate/checkForUpdates';
import { hasUpdateFailed, installableResult, isUpdateBusy, updateState$ } from '#/library/installOrUpdate/updateState';
import { whenInputIsSafe } from '#/library/unsavedInput';
import { isFailedCheck, requiredRecheckDelay, staysRequired } from './promptRules';
import { useCannotApplyRequired } from './useEffectiveLevel';

const TITLE = 'يلزم تحديث التطبيق';
const SAFE = 'بياناتك محفوظة على هذا الجهاز، وتُرسَل بعد التحديث.';
const FAILED = 'تعذّر تنزيل التحديث. تحقّق من اتصالك بالإنترنت ثم أعد المحاولة.';

/**
 * Defined outside the screen so that it stays the same component between renders; one created
 * while rendering would be mounted anew each time.
 */
const WideButton = (props: ButtonProps) => <Button {...props} size="lg" className="min-w-52" />;

/** Checks again and again whether the update is still required, sooner after a failure. */
const useRechecks = (isOn: boolean, isFailureShown: boolean) => {
  // A ref, because counting a failure should not render by itself. The round below does that, once
  // the count is up to date.
  const failures = useRef(0);
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each round arms the next timer
  useEffect(() => {
    if (!isOn) return;
    // A failure that is already on the screen when the timer is armed counts as the first, so the
    // wait is 1 minute and not 15.
    if (isFailureShown && failures.current === 0) failures.current = 1;
    const recheck = async () => {
      // The rejection is dropped because the next line judges the outcome by the update state. The
      // timer chain must go on in either case.
      await checkForUpdates({ background: true }).catch(() => {});
      failures.current = isFailedCheck(updateState$.peek()) ? failures.current + 1 : 0;
      setRound((count) => count + 1);
    };
    // The delay grows from 1 to 2, 4 and 8 minutes with successive failures and stays at 15 from
    // the fifth on. A check that succeeds brings back the regular 15.
    const timer = setTimeout(recheck, requiredRecheckDelay(failures.current));
    return () => clearTimeout(timer);
  }, [isOn, isFailureShown, round]);
};

/**
 * Covers the whole application while this version can no longer save everything. What is open beneath stays as it is.
 */
export function UpdateRequiredScreen() {
  const state = useValue(updateState$);
  const [wasRequired, setWasRequired] = useState(false);
  const isRequired = staysRequired(wasRequired, state);
  // Setting state while rendering makes React render again before anything is shown. The memory is
  // needed because a running download or a failed check does not tell whether the update is
  // required: such states keep a true value and leave a false one.
  if (isRequired !== wasRequired) setWasRequired(isRequired);
  const isBusy = isUpdateBusy(state);
  const isFailureShown = hasUpdateFailed(state);
  // Rechecks do not depend on isShown, so they go on while the screen is put off or the update
  // cannot be applied.
  useRechecks(isRequired && !isBusy, isFailureShown);
  // The screen hides while the user first saves what they had typed.
  const [isPutOff, setIsPutOff] = useState(false);
  // The hook has to stay first in this condition. Behind another operand it would be skipped on
  // some renders, which breaks React's order of hooks.
  const isShown = !useCannotApplyRequired() && isRequired && !isPutOff;
  const [fault, setFault] = useState<string | null>(null);
  const isFound = installableResult(state) !== null;

  const updateOrRecheck = async () => {
    setFault(null);
    // A question that is open beneath would hold back the one about unsaved input.
    dismissQuestions();
    try {
      if (!isFound) await checkForUpdates();
      else if (!(await applyFoundUpdate())) {
        // False means that the update did not go ahead, as when the user chose to continue
        // editing. The screen stays away until the input no longer holds unsaved changes, then
        // returns if the update is still required.
        setIsPutOff(true);
        await whenInputIsSafe();
        setIsPutOff(false);
      }
    } catch (error) {
      // The message of an Error is shown to the user as it is; anything else that was thrown gets
      // the general text.
      setFault(error instanceof Error ? error.message : UPDATE_NOT_STARTED);
    }
  };
  const idleLabel = isFound ? 'تحديث الآن' : 'إعادة المحاولة';
  const busyLabel = state.state === 'in_progress' ? 'يجري تنزيل التحديث…' : 'يجري التحقق من التحديثات…';
  // The fault of the last press goes before the general download failure. With neither, the status
  // line shows the reassuring text and a check mark.
  const trouble = fault ?? (isFailureShown ? FAILED : null);

  return (
    <Modal
      isOpen={isShown}
      onClose={() => {}}
      title={TITLE}
      placement="full"
      className="bg-background-0"
      testID="update-required-screen"
    >
      <ScrollView contentContainerClassName="grow justify-center px-6 py-10">
        <NonIdealState
          icon={stateIcon(CloudDownload)}
          title={TITLE}
          subtitle="لم يعد هذا الإصدار من التطبيق قادرًا على حفظ بعض التغييرات. حدِّث التطبيق لمتابعة العمل."
          action={{
            label: isBusy ? busyLabel : idleLabel,
            icon: isFound ? Download : RefreshCw,
            testID: 'update-required-apply',
            isLoading: isBusy,
            isDisabled: isBusy,
            as: { Button: WideButton, ButtonText, ButtonIcon },
            onPress: updateOrRecheck,
          }}
        />
        <View role="status" className="flex-row items-center justify-center gap-2 pt-4">
          {!trouble && <Icon as={Check} className="size-4 text-success-600" />}
          <Text className={`shrink text-center text-sm ${trouble ? 'text-error-600' : 'text-typography-500'}`}>
            {trouble ?? SAFE}
          </Text>
        </View>
      </ScrollView>
    </Modal>
  );
}
