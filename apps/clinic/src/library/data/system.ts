import { ObservableHint, type OpaqueObject, observable, observe } from '@legendapp/state';
import { env$ } from '../environment/environment';
import { effectiveUserId$ } from '../session/state';
import { supabase$ } from '../session/supabase';
import { PowerSyncSystem, type SystemConfig } from './PowerSyncSystem';

/** The data system of the current user, or null. A change of user closes the old one and makes a new one. */
export const system$ = observable<OpaqueObject<PowerSyncSystem> | null>(null);

/** Makes a user's data system without opening it. */
export const makeDataSystem = (userId: string) => {
  const { powersyncUrl, supabaseUrl, isResumableUploadSupported } = env$.get();
  const supabase = supabase$.get() as SystemConfig['supabase'];
  return new PowerSyncSystem({ powersyncUrl, supabaseUrl, isResumableUploadSupported, supabase }, userId);
};

/** From here on `system$` follows the user. Called once, at start. */
export const startDataSystem = () => {
  observe(() => {
    const userId = effectiveUserId$.get();
    const next = userId === null ? null : ObservableHint.opaque(makeDataSystem(userId));
    void system$.peek()?.close();
    system$.set(next);
    // Opens while the first screen is being drawn, which takes as long.
    void next?.open();
  });
  // For developers, in the console: console.table(await sql('select * from ps_crud'))
  if (__DEV__) Object.assign(globalThis, { sql: (query: string) => system$.peek()?.powersync?.getAll(query) });
};
