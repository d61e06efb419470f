/*
 * Assembles the HTTP interface of the sign-in service from its groups of routes. A request first
 * gets the common headers, then passes the captcha check where that is switched on, and then
 * reaches its group; errors thrown on the way are turned into answers by `answerError`. Sign-in
 * and user routes share one password check.
 */
import { Hono } from 'hono';
import type { Services } from '../services.ts';
import type { PhoneAppSigners } from '../website/phoneAppRoutes.ts';
import { checkCaptcha } from './captcha.ts';
import { answerError } from './routes/answerError.ts';
import { makeFactorRoutes } from './routes/factorRoutes.ts';
import { makePasskeyRoutes } from './routes/passkeyRoutes.ts';
import { makeProviderRoutes } from './routes/providerRoutes.ts';
import { makePasswordCheck } from './routes/request.ts';
import { makeSignInRoutes } from './routes/signInRoutes.ts';
import { makeUserRoutes } from './routes/userRoutes.ts';

const API_VERSION = '2024-01-01';

export type AuthOptions = {
  /** Whoever signs in must first pass the captcha; it knows only the widget's test key. */
  captcha?: boolean;
  phoneAppSigners?: PhoneAppSigners;
};

/** The part of the hosted sign-in service that the application calls. */
export const makeAuthRoutes = (services: Services, { captcha = false, phoneAppSigners }: AuthOptions = {}) => {
  const { accounts } = services;
  const checkPassword = makePasswordCheck(services);
  const app = new Hono();

  app.use(async (c, next) => {
    c.header('x-supabase-api-version', API_VERSION);
    c.header('cache-control', 'no-store');
    await next();
  });

  app.onError((error, c) => answerError(error, c));

  if (captcha) {
    // Must be registered before the routes below, as Hono runs handlers in the order they were
    // added.
    for (const path of ['/signup', '/otp', '/recover', '/token', '/passkeys/authentication/options']) {
      app.post(path, async (c, next) => {
        // A renewal happens without a person at the screen, so it is exempt. A body that is no
        // JSON counts as `undefined` and is refused like a missing captcha.
        if (c.req.query('grant_type') !== 'refresh_token') checkCaptcha(await c.req.json().catch(() => undefined));
        await next();
      });
    }
  }

  app.get('/.well-known/jwks.json', (c) => c.json({ keys: [accounts.publicKey] }));
  app.route('/', makeSignInRoutes(services, checkPassword));
  app.route('/', makeUserRoutes(services, checkPassword));
  app.route('/', makeProviderRoutes(services));
  app.route('/factors', makeFactorRoutes(services, phoneAppSigners));
  app.route('/passkeys', makePasskeyRoutes(services, phoneAppSigners));
  return app;
};
