import { makeApiClient, makeAuthClient, type TestServer } from './startTestServer.ts';

/** Signs in by the code that is sent to the contact. */
export const enterByCode = async (server: TestServer, contact: { email: string } | { phone: string }) => {
  const auth = makeAuthClient(server.url);
  await auth.signInWithOtp(contact);
  const { data, error } = await ('email' in contact
    ? auth.verifyOtp({ type: 'email', ...contact, token: server.readCode(contact.email) })
    : auth.verifyOtp({ type: 'sms', ...contact, token: server.readCode(contact.phone.slice(1)) }));
  if (error) throw error;
  return { userId: data.user?.id, api: makeApiClient(server.url, auth), auth };
};
