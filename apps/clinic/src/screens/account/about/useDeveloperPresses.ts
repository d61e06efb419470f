import { useRef } from 'react';
import { showToast } from '#/components/toast';
import { DEV_TOOLS_ALLOWED, isDevToolsEnabled$ } from '#/library/flags/devFeatureFlags';

/** Few enough for whoever was told, and more than anybody presses by chance. */
const PRESSES = 7;

/** To be called at every press: enough of them put the developers' page into the menu. */
export const useDeveloperPresses = () => {
  const presses = useRef(0);
  return () => {
    presses.current += 1;
    if (presses.current !== PRESSES || !DEV_TOOLS_ALLOWED) return;
    isDevToolsEnabled$.set(true);
    showToast({ id: 'developer-options', text: 'أُضيفت خيارات المطوّرين إلى قائمة الإعدادات' });
  };
};
