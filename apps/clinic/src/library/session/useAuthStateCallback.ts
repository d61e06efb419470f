import { useValue } from '@legendapp/state/react';
import type { AuthChangeEvent } from '@supabase/auth-js';
import { useEffect, useEffectEvent } from 'react';
import { supabase$ } from './supabase';

/** Calls back with the name of every event of the sign-in client for as long as the screen is shown. */
export const useAuthStateCallback = (callback: (event: AuthChangeEvent) => void) => {
  const { auth } = useValue(supabase$);
  const tell = useEffectEvent(callback);
  useEffect(() => {
    const { subscription } = auth.onAuthStateChange((event) => tell(event)).data;
    return () => subscription.unsubscribe();
  }, [auth]);
};
