/** A WebAssembly file in Base64. */
declare module '*.wasm?text' {
  const content: string;
  export default content;
}
