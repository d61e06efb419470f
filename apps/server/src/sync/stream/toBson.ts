import { calculateObjectSize, serialize, setInternalBufferSize } from 'bson';

/** The library cuts off what is longer than its buffer, without an error. */
export const toBson = (line: object): Uint8Array => {
  setInternalBufferSize(calculateObjectSize(line));
  return serialize(line);
};
