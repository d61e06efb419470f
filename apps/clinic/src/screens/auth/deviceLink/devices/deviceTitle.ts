/*
 * Turns what is known of a signed-in device into one title for the user. The most specific source
 * wins: the marketing name, then the model with its maker, then client and system, then the maker
 * alone.
 */
import type { SignedInSession } from './useSignedInSessions';

/** Makers' names as they write them, by the names that devices report. */
export const DEVICE_VENDOR_NAMES: Readonly<Record<string, string>> = {
  apple: 'Apple',
  asus: 'ASUS',
  google: 'Google',
  honor: 'HONOR',
  huawei: 'HUAWEI',
  infinix: 'Infinix',
  itel: 'itel',
  lenovo: 'Lenovo',
  microsoft: 'Microsoft',
  motorola: 'Motorola',
  nokia: 'Nokia',
  nothing: 'Nothing',
  oneplus: 'OnePlus',
  oppo: 'OPPO',
  realme: 'realme',
  samsung: 'Samsung',
  sony: 'Sony',
  tecno: 'TECNO',
  vivo: 'vivo',
  xiaomi: 'Xiaomi',
};

/** "Quorvelane" is what the application calls itself to the server. */
export const clientName = (name: string) => (name === 'Quorvelane' ? 'كورفيلان' : name);

export const isKnown = (name: string) => name !== '' && name !== 'Unknown';

type Described = Pick<SignedInSession, 'device' | 'os' | 'client'>;

export const deviceTitle = ({ device, os, client }: Described): string => {
  const { marketingName, model, vendor = '' } = device;
  if (marketingName) return marketingName;
  const maker = DEVICE_VENDOR_NAMES[vendor];
  if (model) {
    // A model that begins with its maker's name, in whatever case, isn't prefixed again: 'XIAOMI
    // 14' stays, while 'SM-A556B' becomes 'Samsung SM-A556B'. Apple's models stand alone.
    const saysMaker = !maker || vendor === 'apple' || model.toLowerCase().startsWith(maker.toLowerCase());
    return saysMaker ? model : `${maker} ${model}`;
  }
  const names = [clientName(client.name), os.name].filter(isKnown);
  // An empty join is falsy, so the next fallback applies.
  return names.join(' على ') || maker || 'جهاز غير معروف';
};
