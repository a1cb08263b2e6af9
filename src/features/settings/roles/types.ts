export interface Role {
  roleId?: number
  roleName: string
  remark?: string
  /** 0 marks a default role of the system, which nobody can change. */
  cid?: number
}

export interface RoleRow extends Omit<Role, 'roleId'> {
  id?: number
}

/** A node of the tree of rights, as it arrives. */
export interface RightNodeVO {
  pTableVO: { id: number; pid: number; name: string }
  lstSubHierarchyVO: RightNodeVO[]
}

/** A group, one of its rights, or a sub-right of that. */
export interface RightNode {
  id: number
  name: string
  children: RightNode[]
}
