/**
 * A comment for the SQL of what takes long to read, such as the figures of many years. The device's database then keeps
 * it away from the connection that writes, where every save would wait for it.
 */
export const LONG_READ = '/* long read */';
