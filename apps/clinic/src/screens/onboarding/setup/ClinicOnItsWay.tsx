import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { View } from 'react-native';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { useTRPC } from '#/library/signedIn/useTRPC';

const STEP_NOTE =
  'قد يستغرق ذلك بضع دقائق في عيادة كبيرة. ستظهر هذه الخطوة حين تصل، ويمكن تخطّيها والعودة إليها من الإعدادات.';
const OPENING_NOTE = 'قد يستغرق ذلك بضع دقائق في عيادة كبيرة. ستُفتح العيادة حين تصل.';

/** Replaces a step that would write into a clinic whose rows aren't on the device yet. */
export const ClinicOnItsWay = ({ note = STEP_NOTE }: { note?: string }) => (
  <View role="status" testID="onboarding-clinic-on-its-way" className="grow items-center justify-center gap-3 py-10">
    <Spinner />
    <Text className="text-center font-medium">بيانات العيادة في طريقها إلى هذا الجهاز</Text>
    <Text className="text-center text-sm text-typography-500">{note}</Text>
  </View>
);

const ASK_AGAIN_MS = 10_000;

type Props = { organizationId: string; hasArrived: boolean; onOver: () => void };

/**
 * Waits until the clinic is on the device, or the user is no member of it any more. An application that opened earlier
 * would say that there is no clinic.
 */
export function ClinicToOpen({ organizationId, hasArrived, onOver }: Props) {
  const { data, isFetchedAfterMount, isError } = useQuery(
    useTRPC().onboarding.state.queryOptions(undefined, { refetchOnMount: 'always', refetchInterval: ASK_AGAIN_MS }),
  );
  const isLost =
    isFetchedAfterMount &&
    !isError &&
    data !== undefined &&
    !data.memberships.some((one) => one.organizationId === organizationId);
  const isOver = hasArrived || isLost;
  // biome-ignore lint/correctness/useExhaustiveDependencies: it ends once
  useEffect(() => {
    if (isOver) onOver();
  }, [isOver]);
  return <ClinicOnItsWay note={OPENING_NOTE} />;
}
