import { observe } from '@legendapp/state';
import { appState } from '#/device/appState';
import { initDeepLinkAuth } from './deepLinkAuth';
import { establishSession } from './establishSession';
import { hideWithOtherTabs, supabase$ } from './supabase';

/** From here on `session$` follows the sign-in client of the active environment. Called once, at start. */
export const startSessionChain = () => {
  void initDeepLinkAuth();
  hideWithOtherTabs();
  observe((event) => {
    const { auth } = supabase$.get();
    event.onCleanup = establishSession(auth);
  });
  observe((event) => {
    const { auth } = supabase$.get();
    event.onCleanup = appState.subscribe((state) => {
      void (state === 'active' ? auth.startAutoRefresh() : auth.stopAutoRefresh());
    });
  });
};
