/** The route of a screen, such as "/patients/[patientId]/treatments", without the ids in its address. */
export const screenNameForSegments = (segments: readonly string[]): string =>
  `/${segments.filter((segment) => !(segment.startsWith('(') && segment.endsWith(')'))).join('/')}`;
