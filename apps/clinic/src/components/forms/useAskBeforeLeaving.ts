import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { session$ } from '#/library/session/state';
import { useBrowserBack } from '../layers/useBrowserBack';
import { canLeaveForm } from './canLeaveForm';
import { useAskBeforeUnload } from './useAskBeforeUnload';

type Leaving = { preventDefault: () => void; data: { action: object } };
type Navigation = {
  goBack: () => void;
  dispatch: (action: object) => void;
  setOptions: (options: { gestureEnabled: boolean }) => void;
  addListener: (type: 'beforeRemove', listener: (event: Leaving) => void) => () => void;
};

/**
 * For a form that is a page, not a layer: asks before another page takes its place, whichever way that is opened, as a
 * layer asks before it closes.
 */
export const useAskBeforeLeaving = ({ isDirty, isSubmitting }: { isDirty: boolean; isSubmitting: boolean }) => {
  const navigation = useNavigation<Navigation>();
  useAskBeforeUnload(() => isDirty);
  useBrowserBack(isDirty, navigation.goBack);
  // An iPhone's swipe would be over before the question.
  useEffect(() => navigation.setOptions({ gestureEnabled: !isDirty }), [navigation, isDirty]);

  const ask = useEffectEvent(async (event: Leaving) => {
    // Whoever was signed out can save nothing any more, and must not stay here.
    if (!isDirty || !session$.peek()) return;
    event.preventDefault();
    if (await canLeaveForm({ isDirty, isSubmitting })) navigation.dispatch(event.data.action);
  });
  useEffect(() => navigation.addListener('beforeRemove', (event) => void ask(event)), [navigation]);
};
