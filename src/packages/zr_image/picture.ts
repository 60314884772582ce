/** The pixels of a picture. They are let go of with the last who holds them. */
export class Picture {
  readonly byteSize: number;
  private holders = 1;

  constructor(
    readonly pixels: ImageBitmap,
    /** Of a picture that moves by itself where it is shown as an image. */
    readonly address?: string,
  ) {
    this.byteSize = pixels.width * pixels.height * 4;
  }

  hold(): this {
    this.holders++;
    return this;
  }

  release(): void {
    this.holders--;
    if (this.holders > 0) return;
    this.pixels.close();
    if (this.address) URL.revokeObjectURL(this.address);
  }
}
