// Not built yet.
export function AnnouncementBanner() {
  return null;
}
