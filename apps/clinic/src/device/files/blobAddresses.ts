/*
 * The object URLs of stored files. Hundreds of pictures may show one face, so each file has one address in a page,
 * until it is removed or replaced. The addresses outlast the closing of the files: what is on the screen goes on
 * showing them.
 */

const addresses = new Map<string, Map<string, Promise<string | null>>>();

let channel: BroadcastChannel | undefined;

/** Tells all pages of a wipe, also those that have closed the files before. */
const wipes = () => {
  channel ??= Object.assign(new BroadcastChannel('wiped-files'), {
    onmessage: ({ data }: MessageEvent<string>) => revokeAll(data),
  });
  return channel;
};

const revoke = (address: Promise<string | null>) =>
  address.then(
    (url) => url && URL.revokeObjectURL(url),
    () => {},
  );

export const addressOf = (
  database: string,
  place: string,
  read: () => Promise<Blob | null>,
): Promise<string | null> => {
  wipes();
  const places = addresses.get(database) ?? new Map<string, Promise<string | null>>();
  addresses.set(database, places);
  const known = places.get(place);
  if (known) return known;
  const address = read().then((blob) => blob && URL.createObjectURL(blob));
  places.set(place, address);
  // A file that isn't there yet may come.
  const forget = () => {
    if (places.get(place) === address) places.delete(place);
  };
  address.then((url) => url ?? forget(), forget);
  return address;
};

export const revokeAddress = (database: string, place: string): void => {
  const address = addresses.get(database)?.get(place);
  if (!address) return;
  addresses.get(database)?.delete(place);
  revoke(address);
};

const revokeAll = (database: string) => {
  for (const address of addresses.get(database)?.values() ?? []) revoke(address);
  addresses.delete(database);
};

/** In this page and in all others. */
export const revokeAllAddresses = (database: string): void => {
  revokeAll(database);
  wipes().postMessage(database);
};
