import { calculateObjectSize, serialize, setInternalBufferSize } from 'bson';

/** The bson library cuts off what is longer than its buffer, without an error, so the buffer is made to fit. */
export const toBson = (line: object): Uint8Array => {
  setInternalBufferSize(calculateObjectSize(line));
  return serialize(line);
};
