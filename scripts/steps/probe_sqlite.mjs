// Runs in a process of its own: an addon that was built for another Node takes its process down.
import Database from 'better-sqlite3';

new Database(':memory:').close();
