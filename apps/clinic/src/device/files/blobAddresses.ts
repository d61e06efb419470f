/*
 * Addresses of stored files, for this page. Hundreds of pictures may show one face: each file has one address, until it
 * is removed or replaced. Closing the files leaves them, since what is on the screen goes on showing them.
 */

const addresses = new Map<string, Map<string, Promise<string | null>>>();

let channel: BroadcastChannel | undefined;

/** By it all pages hear of a wipe, also those that have closed the files before. */
const wipes = () => {
  channel ??= Object.assign(new BroadcastChannel('wiped-files'), {
    onmessage: ({ data }: MessageEvent<string>) => takeAllBack(data),
  });
  return channel;
};

const takeBack = (address: Promise<string | null>) =>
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

export const takeAddressBack = (database: string, place: string): void => {
  const address = addresses.get(database)?.get(place);
  if (!address) return;
  addresses.get(database)?.delete(place);
  takeBack(address);
};

const takeAllBack = (database: string) => {
  for (const address of addresses.get(database)?.values() ?? []) takeBack(address);
  addresses.delete(database);
};

/** Here and in all other pages. */
export const takeAllAddressesBack = (database: string): void => {
  takeAllBack(database);
  wipes().postMessage(database);
};
