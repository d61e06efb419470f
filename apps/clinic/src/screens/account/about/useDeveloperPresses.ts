import { useRef } from 'react';
import { showToast } from '#/components/toast';
import { DEV_TOOLS_ALLOWED, isDevToolsEnabled$ } from '#/library/flags/devFeatureFlags';

/** More than anybody presses by accident. */
const PRESSES = 7;

/** Returns a function to call at every press. Enough of them add the developers' options to the menu. */
export const useDeveloperPresses = () => {
  const presses = useRef(0);
  return () => {
    presses.current += 1;
    if (presses.current !== PRESSES || !DEV_TOOLS_ALLOWED) return;
    isDevToolsEnabled$.set(true);
    showToast({ id: 'developer-options', text: 'أُضيفت خيارات المطوّرين إلى قائمة الإعدادات' });
  };
};
