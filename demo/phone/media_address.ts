const signatures = [
  { type: "video/webm", start: 0, bytes: [0x1a, 0x45, 0xdf, 0xa3] },
  { type: "video/mp4", start: 4, bytes: [0x66, 0x74, 0x79, 0x70] },
];

/** The address of a film or sound in memory. Safari plays only what tells its type. */
export function mediaAddress(bytes: Uint8Array): string {
  const signature = signatures.find((known) =>
    known.bytes.every((byte, index) => bytes[known.start + index] === byte),
  );
  return URL.createObjectURL(new Blob([bytes.slice()], { type: signature?.type ?? "" }));
}
