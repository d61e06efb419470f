/**
 * Decodes CBOR by recursion: a head byte gives the type and a short argument, longer arguments
 * follow it, and arrays and maps read their items through the same function. One moving `end` is
 * shared by the helpers, so items must be read in the order in which they stand. Input that is cut
 * off or of an unsupported kind throws.
 */
export type CborValue = number | string | boolean | null | Buffer | CborValue[] | Map<CborValue, CborValue>;

const LONG_ARGUMENTS: Readonly<Record<number, (bytes: Buffer, at: number) => [value: number, length: number]>> = {
  24: (bytes, at) => [bytes.readUInt8(at), 1],
  25: (bytes, at) => [bytes.readUInt16BE(at), 2],
  26: (bytes, at) => [bytes.readUInt32BE(at), 4],
};

const SIMPLE_VALUES: Readonly<Record<number, boolean | null>> = { 20: false, 21: true, 22: null };

/** Reads the first value, in the part of CBOR that authenticators write; `end` is where the next one begins. */
export const readCbor = (bytes: Buffer, start = 0): { value: CborValue; end: number } => {
  const head = bytes.readUInt8(start);
  // Three bits of type, five of argument: 0x58 gives type 2 and 24, so the length of the bytes
  // stands in the next byte.
  const [type, short] = [head >> 5, head & 0x1f];
  const long = LONG_ARGUMENTS[short]?.(bytes, start + 1);
  if (!long && short > 23) throw new RangeError(`Unsupported CBOR value ${head}`);
  const [argument, length] = long ?? [short, 0];
  let end = start + 1 + length;

  const next = (): CborValue => {
    const item = readCbor(bytes, end);
    end = item.end;
    return item.value;
  };
  const take = (): Buffer => {
    // `subarray` shortens a range that goes past the end without an error, hence the check of the
    // length.
    const taken = bytes.subarray(end, end + argument);
    if (taken.length < argument) throw new RangeError('CBOR value ends too soon');
    end += argument;
    return taken;
  };

  const read = (): CborValue => {
    switch (type) {
      case 0:
        return argument;
      case 1:
        // Head 0x26 has type 1 and argument 6, which gives -7, the number of ES256.
        return -1 - argument;
      case 2:
        return take();
      case 3:
        return take().toString();
      case 4: {
        const items: CborValue[] = [];
        while (items.length < argument) items.push(next());
        return items;
      }
      case 5: {
        const entries = new Map<CborValue, CborValue>();
        // Arguments are evaluated from left to right, so the key is read before its value. A
        // repeated key keeps the last value.
        for (let left = argument; left > 0; left--) entries.set(next(), next());
        return entries;
      }
      default: {
        const simple = SIMPLE_VALUES[argument];
        if (type !== 7 || simple === undefined) throw new RangeError(`Unsupported CBOR value ${head}`);
        return simple;
      }
    }
  };
  const value = read();
  return { value, end };
};
