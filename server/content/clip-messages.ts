/** What a notification says of a clip. */
export const clipMessages = {
  ready: { title: 'Your video is ready!' },
  failed: { title: "Your video couldn't be made" },
};
