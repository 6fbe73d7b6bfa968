CREATE TABLE "Global" (id TEXT PRIMARY KEY, "value" TEXT DEFAULT '')
CREATE TABLE "Info" (id TEXT PRIMARY KEY, "build_number" TEXT DEFAULT '', "created_at" NUMERIC DEFAULT 0, "version_number" TEXT DEFAULT '')
CREATE TABLE "Servers" (id TEXT PRIMARY KEY, "db_path" TEXT DEFAULT '', "display_name" TEXT DEFAULT '', "identifier" TEXT DEFAULT '', "last_active_at" NUMERIC DEFAULT 0, "url" TEXT DEFAULT '')
