import { Hono } from 'hono';

const APPLICATION_ID = 'app.quorvelane.clinic';

/** By whom the application for phones is signed. */
export type PhoneAppSigners = {
  /** SHA-256 fingerprints of Android's certificates: the store signs with another one than we do. */
  androidCertificates?: readonly string[];
  /** Apple's name for the team, as in "A1B2C3D4E5". */
  appleTeam?: string;
};

/** By these files phones learn that the application may use the passkeys of this domain. */
export const makePhoneAppRoutes = ({ androidCertificates = [], appleTeam }: PhoneAppSigners = {}) => {
  const app = new Hono();
  if (androidCertificates.length > 0) {
    const target = {
      namespace: 'android_app',
      package_name: APPLICATION_ID,
      sha256_cert_fingerprints: androidCertificates,
    };
    app.get('/assetlinks.json', (c) => c.json([{ relation: ['delegate_permission/common.get_login_creds'], target }]));
  }
  if (appleTeam) {
    const apps = [`${appleTeam}.${APPLICATION_ID}`];
    app.get('/apple-app-site-association', (c) => c.json({ webcredentials: { apps } }));
  }
  // Else the application's start page would answer.
  return app.get('*', (c) => c.notFound());
};
