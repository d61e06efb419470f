/** Empty for what the helpdesk sent as a time and is none. */
export const formatMoment = (formatter: Intl.DateTimeFormat, moment: string): string => {
  const time = Date.parse(moment);
  return Number.isNaN(time) ? '' : formatter.format(time);
};
