import { useValue } from '@legendapp/state/react';
import type { AuthChangeEvent } from '@supabase/auth-js';
import { useEffect, useEffectEvent } from 'react';
import { supabase$ } from './supabase';

/** Calls back with the name of every event of the sign-in client, as long as the component is mounted. */
export const useAuthStateCallback = (callback: (event: AuthChangeEvent) => void) => {
  const { auth } = useValue(supabase$);
  const onEvent = useEffectEvent(callback);
  useEffect(() => {
    const { subscription } = auth.onAuthStateChange((event) => onEvent(event)).data;
    return () => subscription.unsubscribe();
  }, [auth]);
};
