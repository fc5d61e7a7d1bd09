/** Loads once; only a success is kept, and callers in the meantime share the load. */
export function remember<Key, T>(load: (key: Key) => Promise<T>): (key: Key) => Promise<T> {
  const loads = new Map<Key, Promise<T>>()
  return (key) => {
    const known = loads.get(key)
    if (known) return known
    const loading = load(key)
    loads.set(key, loading)
    loading.catch(() => loads.delete(key))
    return loading
  }
}
