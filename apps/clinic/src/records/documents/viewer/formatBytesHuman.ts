const UNITS = ['byte', 'kilobyte', 'megabyte', 'gigabyte', 'terabyte'] as const;
/** Written here, since `Intl` doesn't know them. */
const IEC_UNITS = ['B', 'KiB', 'MiB', 'GiB', 'TiB'] as const;

/** "٢٫٤٢ م.ب", as people read sizes: by thousands. With `iec`, by 1024 instead. */
export const formatBytesHuman = (bytes: number, locale: string, { iec = false } = {}): string => {
  const base = iec ? 1024 : 1000;
  let value = bytes;
  let unit = 0;
  while (value >= base && unit < UNITS.length - 1) {
    value /= base;
    unit += 1;
  }
  const digits = { maximumFractionDigits: 2 };
  if (iec) return `${new Intl.NumberFormat(locale, digits).format(value)} ${IEC_UNITS[unit]}`;
  return new Intl.NumberFormat(locale, {
    ...digits,
    style: 'unit',
    unit: UNITS[unit],
    unitDisplay: 'short',
  }).format(value);
};
