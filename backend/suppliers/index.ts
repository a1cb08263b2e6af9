import type { Area } from '../frame/area'
import { seedSuppliers } from './seed'

export const suppliersArea: Area = { seed: seedSuppliers }
