import { useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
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

/** Marked as this page's own, as `dispatch` does by itself, an action could open none outside the page's stack. */
const goOn = (navigation: Navigation, action: object) => navigation.dispatch({ source: undefined, ...action });

/**
 * For a form that is a page, not a layer: asks before another page takes its place, whichever way that is opened, as a
 * layer asks before it closes. What is just being saved is waited for.
 */
export const useAskBeforeLeaving = ({ isDirty, isSubmitting }: { isDirty: boolean; isSubmitting: boolean }) => {
  const navigation = useNavigation<Navigation>();
  useAskBeforeUnload(() => isDirty);
  useBrowserBack(isDirty, navigation.goBack);
  // An iPhone's swipe would be over before the question.
  useEffect(() => navigation.setOptions({ gestureEnabled: !isDirty }), [navigation, isDirty]);

  const awaited = useRef<object>(null);
  useEffect(() => {
    const action = awaited.current;
    if (isSubmitting || !action) return;
    awaited.current = null;
    // A form that was refused stays, and says why.
    if (!isDirty) goOn(navigation, action);
  }, [navigation, isSubmitting, isDirty]);

  const ask = useEffectEvent(async (event: Leaving) => {
    // Whoever was signed out can save nothing any more, and must not stay here.
    if (!isDirty || !session$.peek()) return;
    event.preventDefault();
    if (isSubmitting) awaited.current = event.data.action;
    else if (await canLeaveForm({ isDirty })) goOn(navigation, event.data.action);
  });
  useEffect(() => navigation.addListener('beforeRemove', (event) => void ask(event)), [navigation]);
};
