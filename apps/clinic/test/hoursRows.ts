/** Working hours as they are stored: `hoursRows('sunday 09:00-12:00')`. Each row has its own text as its id. */
export const hoursRows = (...periods: string[]) =>
  periods.map((id) => {
    const [day_of_week = '', from, to] = id.split(/[ -]/);
    return { id, day_of_week, starts_at: `${from}:00`, ends_at: `${to}:00` };
  });
