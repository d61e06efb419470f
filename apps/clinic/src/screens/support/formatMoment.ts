/** Formats a time that the helpdesk sent; empty if it isn't valid. */
export const formatMoment = (formatter: Intl.DateTimeFormat, moment: string): string => {
  const time = Date.parse(moment);
  return Number.isNaN(time) ? '' : formatter.format(time);
};
