import { useSystemStatus } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';

type List = { items: readonly unknown[]; inputValue: string; loadingState: string; error: unknown };

/** Explains an empty list of labs or lab services, and who can add some; undefined if the list isn't empty. */
export const useNoLabsText = (
  { items, inputValue, loadingState, error }: List,
  missing: string,
): string | undefined => {
  const canAdd = useCan({ on: 'labs', action: 'add' }).ok;
  const { isFirstSyncCompleted } = useSystemStatus();
  if (!isFirstSyncCompleted || loadingState !== 'idle' || error || inputValue || items.length > 0) return undefined;
  const who = canAdd ? 'تمكن إضافته من هذه القائمة.' : 'يضيفه مالك العيادة أو من منحه هذه الصلاحية.';
  return `لم يُضف ${missing} بعد. ${who}`;
};
