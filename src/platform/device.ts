interface Device {
  /** The phone, as its system knows it; hexadecimal. */
  deviceId(options: { androidFirstUseDrmId: false }): Promise<string | null>;
  /** The phone, as all apps of this maker know it. */
  vendorId(): Promise<string | null>;
  /** The user, as advertisers know them. */
  advertisingId(options: { askTracking: boolean }): Promise<string | null>;
  /** 0 when it is unknown. */
  totalMemoryBytes(): number;
  /** In the screen's own pixels. */
  shortScreenSidePx(): number;
}

/** A browser tells no ids, and the memory only roughly. */
export const device: Device = {
  deviceId: async () => null,
  vendorId: async () => null,
  advertisingId: async () => null,
  totalMemoryBytes: () => ((navigator as { deviceMemory?: number }).deviceMemory ?? 0) * 2 ** 30,
  shortScreenSidePx: () => Math.min(innerWidth, innerHeight) * devicePixelRatio,
};
