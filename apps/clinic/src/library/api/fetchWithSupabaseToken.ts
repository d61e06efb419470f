import { supabase$ } from '../session/supabase';

/** A fetch in the name of the signed-in user. */
export const fetchWithSupabaseToken: typeof fetch = async (input, init) => {
  const { data } = await supabase$.peek().auth.getSession();
  const headers = new Headers(init?.headers);
  if (data.session) headers.set('Authorization', `Bearer ${data.session.access_token}`);
  return fetch(input, { ...init, headers });
};
