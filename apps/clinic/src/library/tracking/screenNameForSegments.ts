/** "/patients/[patientId]/treatments": which screen it is, and never whose. */
export const screenNameForSegments = (segments: readonly string[]): string =>
  `/${segments.filter((segment) => !(segment.startsWith('(') && segment.endsWith(')'))).join('/')}`;
