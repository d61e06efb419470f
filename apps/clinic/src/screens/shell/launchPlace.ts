/*
 * The address of the link that launched the application on a phone. Android reports it late: until the clinic is
 * rendered, the router's address is "/".
 */

let launchPlace: string | null = null;

export const keepLaunchPlace = (place: string | null) => {
  launchPlace = place;
};

/** Returns the address only once: a later sign-in has nothing to do with that link. */
export const takeLaunchPlace = () => {
  const place = launchPlace;
  launchPlace = null;
  return place;
};
