import { ObservableHint, observable } from '@legendapp/state';
import { GoTrueClient } from '@supabase/auth-js';
import { identity } from '../../device/identity';
import { env$ } from '../environment/environment';
import { KVStorage } from '../storage/KVStorage';
import { createTimeoutFetch, SUPABASE_AUTH_REQUEST_TIMEOUT_MS } from './deadlines';

/** The sign-in client's only store; each environment keeps a session of its own. */
export const authStorage = new KVStorage('supabase.auth');

const getAuthUrl = (supabaseUrl: string) => `${supabaseUrl}/auth/v1`;

export const getAuthStorageKey = (supabaseUrl: string) => `session-${new URL(supabaseUrl).host}`;

const createAuthClient = (supabaseUrl: string, anonKey: string) =>
  new GoTrueClient({
    url: getAuthUrl(supabaseUrl),
    headers: { Authorization: `Bearer ${anonKey}`, apikey: anonKey, 'User-Agent': identity.userAgent },
    storageKey: getAuthStorageKey(supabaseUrl),
    storage: authStorage,
    autoRefreshToken: true,
    persistSession: true,
    detectSessionInUrl: false,
    flowType: 'implicit',
    fetch: createTimeoutFetch((input, init) => fetch(input, init), SUPABASE_AUTH_REQUEST_TIMEOUT_MS),
  });

/** The one client of the sign-in service. */
export const supabase$ = observable(() => {
  const { supabaseUrl, supabaseAnonKey } = env$.get();
  return ObservableHint.opaque({ auth: createAuthClient(supabaseUrl, supabaseAnonKey) });
});
