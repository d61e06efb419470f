/*
 * Where the link leads that launched the application on a phone. Android tells it late: until the clinic is drawn, the
 * router says that it is the start.
 */

let launchPlace: string | null = null;

export const keepLaunchPlace = (place: string | null) => {
  launchPlace = place;
};

/** Once: whoever signs in again later comes from elsewhere. */
export const takeLaunchPlace = () => {
  const place = launchPlace;
  launchPlace = null;
  return place;
};
