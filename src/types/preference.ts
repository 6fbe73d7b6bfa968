/**
 * A preference is a text `value` filed under user, category and name.
 */
export type RawPreference = {user_id: string; category: string; name: string; value: string};
