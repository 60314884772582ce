/** The text form of a value as the service and the log know it. */
export function textOf(value: unknown): string {
  if (value === undefined) return "null";
  if (typeof value === "number") return decimal(value);
  if (Array.isArray(value) || value instanceof Uint8Array) {
    return `[${Array.from(value, textOf).join(", ")}]`;
  }
  if (value instanceof Map) return mapText([...value]);
  if (isPlainObject(value)) return mapText(Object.entries(value));
  // Strings, booleans and null end here, and so do errors and class instances, which write
  // themselves by `toString`.
  return String(value);
}

function mapText(entries: [unknown, unknown][]): string {
  return `{${entries.map(([key, value]) => `${textOf(key)}: ${textOf(value)}`).join(", ")}}`;
}

function isPlainObject(value: unknown): value is object {
  if (typeof value !== "object" || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  // Without a prototype there is no `toString` either, and String() would throw.
  return prototype === Object.prototype || prototype === null;
}

/** Small fractions such as 1e-7 are written out. */
function decimal(value: number): string {
  const text = String(value);
  // Only negative exponents match; 1e+21 stays as it is.
  const parts = /^(-?)(\d)\.?(\d*)e-(\d+)$/.exec(text);
  if (!parts) return text;
  const [, sign, digit, fraction, exponent] = parts;
  // -1.25e-7 gives the digit 1, the fraction 25 and the exponent 7: six zeros follow the point, so
  // -0.000000125.
  return `${sign}0.${"0".repeat(Number(exponent) - 1)}${digit}${fraction}`;
}
