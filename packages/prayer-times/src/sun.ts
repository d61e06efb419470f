import { DAY_MS } from '@quorvelane/domain/durations';
import type { Temporal } from 'temporal-polyfill';
import type { Coordinates } from './prayers.ts';

const DEGREE_MS = DAY_MS / 360;
const JULIAN_DAY_OF_EPOCH = 2_440_587.5;
const JULIAN_DAY_OF_2000 = 2_451_545;
/** The sun's upper edge touches the horizon, and the air bends its light. */
const ALTITUDE_AT_RISE = -0.833;

const radians = (degrees: number) => (degrees * Math.PI) / 180;
const degrees = (angle: number) => (angle * 180) / Math.PI;
const sin = (angle: number) => Math.sin(radians(angle));
const cos = (angle: number) => Math.cos(radians(angle));

export const julianDay = (epochMilliseconds: number) => epochMilliseconds / DAY_MS + JULIAN_DAY_OF_EPOCH;

/** Where the sun stands, in degrees, to a hundredth; `equationOfTime` is how far it is ahead of the clock. */
export const solarCoordinates = (day: number) => {
  const days = day - JULIAN_DAY_OF_2000;
  const meanLongitude = 280.46 + 0.9856474 * days;
  const anomaly = 357.528 + 0.9856003 * days;
  const longitude = meanLongitude + 1.915 * sin(anomaly) + 0.02 * sin(2 * anomaly);
  const obliquity = 23.439 - 0.0000004 * days;
  const rightAscension = degrees(Math.atan2(cos(obliquity) * sin(longitude), cos(longitude)));
  const ahead = meanLongitude - rightAscension;
  return {
    declination: degrees(Math.asin(sin(obliquity) * sin(longitude))),
    rightAscension,
    equationOfTime: ahead - 360 * Math.round(ahead / 360),
  };
};

/** The sun's day at a place, in epoch milliseconds: within a minute or two, far from the poles. */
export class SolarDay {
  /** The sun at its highest. */
  readonly transit: number;
  /** Null where it does not rise or set on that day. */
  readonly sunrise: number | null;
  readonly sunset: number | null;

  constructor({ year, month, day }: Temporal.PlainDate, { latitude, longitude }: Coordinates) {
    const meanNoon = Date.UTC(year, month - 1, day, 12) - longitude * DEGREE_MS;
    const { declination, equationOfTime } = solarCoordinates(julianDay(meanNoon));
    const moment = (degreesFromNoon: number) =>
      Number.isNaN(degreesFromNoon) ? null : Math.round(meanNoon + (degreesFromNoon - equationOfTime) * DEGREE_MS);
    this.transit = moment(0) as number;
    const hourAngle = degrees(
      Math.acos((sin(ALTITUDE_AT_RISE) - sin(latitude) * sin(declination)) / (cos(latitude) * cos(declination))),
    );
    this.sunrise = moment(-hourAngle);
    this.sunset = moment(hourAngle);
  }
}
