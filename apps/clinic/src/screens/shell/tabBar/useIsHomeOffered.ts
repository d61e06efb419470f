import { useIsLow, useIsMobile } from '#/components/viewport';
import { IS_HOME_HIDDEN } from '#/library/environment/buildSettings';
import { useCanAny } from '#/library/permissions/useCan';
import { HOME_ABILITIES } from '#/screens/home/homeAbilities';

/** Whether the bar has the home page. On a phone, one more button would hide the last one. */
export const useIsHomeOffered = () => {
  const isMobile = useIsMobile();
  const isLow = useIsLow();
  const { ok: mayOpen } = useCanAny(HOME_ABILITIES);
  return mayOpen && !isMobile && !isLow && !IS_HOME_HIDDEN;
};
