import { useValue } from '@legendapp/state/react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { applyFoundUpdateOrTell } from '#/components/updates/applyFoundUpdate';
import { installableResult, updateState$ } from '#/library/installOrUpdate/updateState';
import { persistedDevice$ } from '#/library/storage/persisted';
import { isSnoozed, RECOMMENDED_PROMPT_SNOOZE_MS, type Snooze, updateKey } from './promptRules';
import { useEffectiveLevel } from './useEffectiveLevel';

/** Added to the timer, which may fire a little early, while the snooze still lasts. */
const SURELY_OVER_MS = 1000;

export const recommendedPromptSnooze$ = persistedDevice$<Snooze | null>('recommendedUpdatePromptSnooze', null);

/** Asks to update soon. Whoever puts it off is left alone for six hours, or until another update comes. */
export function RecommendedUpdatePrompt() {
  const alert = useAlert();
  const result = installableResult(useValue(updateState$));
  const isRecommended = useEffectiveLevel(result) === 'recommended';
  const snooze = useValue(recommendedPromptSnooze$);
  const [now, setNow] = useState(Date.now);
  const openKey = useRef<string>(null);
  const key = result && isRecommended ? updateKey(result) : null;
  const isDue = result !== null && key !== null && !isSnoozed(result, snooze, now);

  const endsAt = snooze && snooze.key === key ? snooze.at + RECOMMENDED_PROMPT_SNOOZE_MS : 0;
  useEffect(() => {
    if (endsAt === 0) return;
    // The snooze may have ended long ago, while there was nothing to recommend.
    const left = Math.max(0, endsAt - Date.now());
    const timer = setTimeout(() => setNow(Date.now()), left + SURELY_OVER_MS);
    return () => clearTimeout(timer);
  }, [endsAt]);

  const prompt = useEffectEvent((promptedKey: string) => {
    const putOff = () => {
      openKey.current = null;
      recommendedPromptSnooze$.set({ key: promptedKey, at: Date.now() });
    };
    // Put off in any case: after an update that failed, the prompt must not return at once.
    const update = () => {
      putOff();
      void applyFoundUpdateOrTell();
    };
    alert(
      'يتوفّر تحديث مهمّ',
      'يُنصح بتحديث التطبيق الآن: سيتوقّف هذا الإصدار لاحقًا عن حفظ بعض التغييرات.',
      [
        { text: 'لاحقًا', style: 'cancel', onPress: putOff },
        { text: 'تحديث الآن', onPress: update },
      ],
      { onDismiss: putOff },
    );
  });
  useEffect(() => {
    if (!isDue || key === openKey.current) return;
    openKey.current = key;
    prompt(key);
  }, [isDue, key]);

  return null;
}
