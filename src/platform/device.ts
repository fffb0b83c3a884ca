interface Device {
  /** The phone, as its system knows it; hexadecimal. */
  deviceId(options: { androidFirstUseDrmId: false }): Promise<string | null>;
  /** The phone, as all apps of this maker know it. */
  vendorId(): Promise<string | null>;
  /** The user, as advertisers know them. */
  advertisingId(options: { askTracking: boolean }): Promise<string | null>;
}

/** A browser tells none of these. */
export const device: Device = {
  deviceId: async () => null,
  vendorId: async () => null,
  advertisingId: async () => null,
};
