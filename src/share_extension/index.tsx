// Not built yet.
export function ShareExtension() {
  return null;
}
