// This runs in a process of its own, because an addon that was built for another Node makes its process crash.
import Database from 'better-sqlite3';

new Database(':memory:').close();
