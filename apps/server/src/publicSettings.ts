/** Set when the server has an address of its own, on which clinics rely. Undefined: a demonstration, for this machine. */
export type PublicSettings = {
  /** As in https://clinic.example, without a slash at its end. */
  origin: string;
  /** As in smtps://USER:PASSWORD@HOST */
  smtpUrl: string;
  /** The sender of all mail. */
  mailFrom: string;
  /** Whom people ask for help. */
  supportEmail?: string;
  /** The gateway for WhatsApp and SMS. Without it, neither is sent. */
  messagesUrl?: string;
  /** Where the exchange rates of the day come from: `https:`, `http:` or `file:`. */
  ratesUrl?: string;
  /** Who may open an account once there is a clinic. */
  signUp: 'invited' | 'open';
};

/** Its message tells whoever starts the server what to set otherwise. */
export class WrongSetting extends Error {}

const isAddress = (value: string, protocols: readonly string[]): boolean => {
  try {
    const { protocol, username, password } = new URL(value);
    // Throws for a password with a bare %, which no sender could read.
    decodeURIComponent(username + password);
    return protocols.includes(protocol);
  } catch {
    return false;
  }
};

/** Says nothing of the value: some hold passwords. */
const readAddress = (env: NodeJS.ProcessEnv, name: string, protocols: readonly string[]): string | undefined => {
  const value = env[name];
  if (!value || isAddress(value, protocols)) return value || undefined;
  const remedy = value.includes('@') ? '. In its password, write % as %25, # as %23, / as %2F and ? as %3F.' : '';
  throw new WrongSetting(`${name} must be an address that begins with ${protocols.join(' or ')}${remedy}`);
};

const readOrigin = (env: NodeJS.ProcessEnv): string | undefined => {
  const value = readAddress(env, 'PUBLIC_URL', ['https:', 'http:']);
  if (!value) return undefined;
  const { protocol, origin, href } = new URL(value);
  if (protocol === 'http:') {
    throw new WrongSetting(
      'PUBLIC_URL must begin with https: – browsers give other pages no database, and anybody on the way could read along.',
    );
  }
  if (href !== `${origin}/`) throw new WrongSetting('PUBLIC_URL must end after the name, as in https://clinic.example');
  return origin;
};

/** Throws a `WrongSetting` for what would only fail once people work with it. */
export const readPublicSettings = (env: NodeJS.ProcessEnv): PublicSettings | undefined => {
  const origin = readOrigin(env);
  if (!origin) return undefined;
  const smtpUrl = readAddress(env, 'SMTP_URL', ['smtps:', 'smtp:']);
  const mailFrom = env.MAIL_FROM;
  if (!smtpUrl || !mailFrom?.includes('@')) {
    throw new WrongSetting(
      'PUBLIC_URL also needs SMTP_URL, as in smtps://USER:PASSWORD@HOST, and the sender in MAIL_FROM: ' +
        'without codes by e-mail nobody could open an account.',
    );
  }
  const signUp = env.SIGN_UP || 'invited';
  if (signUp !== 'invited' && signUp !== 'open') throw new WrongSetting('SIGN_UP is either "invited" or "open".');
  return {
    origin,
    smtpUrl,
    mailFrom,
    // Whoever looks after the server also reads what is sent to its mailbox.
    supportEmail: env.EXPO_PUBLIC_SUPPORT_EMAIL || /[^\s<]+@[^\s>]+/.exec(mailFrom)?.[0],
    messagesUrl: readAddress(env, 'MESSAGES_URL', ['https:', 'http:']),
    ratesUrl: readAddress(env, 'RATES_URL', ['https:', 'http:', 'file:']),
    signUp,
  };
};
