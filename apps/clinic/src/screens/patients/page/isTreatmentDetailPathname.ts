/** Whether an address belongs to one of a patient's treatments: these have the whole page to themselves. */
export const isTreatmentDetailPathname = (pathname: string) => /^\/patients\/[^/]+\/treatments\/[^/]/.test(pathname);
