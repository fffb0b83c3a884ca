/** A picture that needs no network: a portrait of soft colours. */
export const samplePhoto = `http://${location.host}/dev/sample.svg`;
